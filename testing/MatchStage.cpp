/*
 * Brings a test to a match in one of two ways. OpenScriptedMatch opens a newly registered scene
 * whose controller plays in the room held by Script, so the test moves the match by hand.
 * JoinMatch gets a room from the connection service and opens the regular scene instead.
 * PassUntilLot and Room work on whichever match is open.
 */
#include "testing/MatchStage.h"

#include "engine/data/Format.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/phases/screens/AuctionController.h"
#include "game/auction/phases/screens/MatchScenes.h"
#include "game/auction/room/AuctionConnectionService.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/characters/avatars/AvatarPhotoBoothView.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/constants/SceneNameConstants.h"

namespace Testing {

using namespace Gavelon;

namespace {

class ScriptedController final : public AuctionController {
 public:
  using Kind = MatchStage::MatchKind;

  ScriptedController(std::shared_ptr<ScriptedRoom> itsScript, Kind itsKind)
      : script(std::move(itsScript)), kind(itsKind) {
    // A tutorial alone starts with the result held back, until something sets CanGotoResult.
    CanGotoResult = kind != Kind::Tutorial;
  }

  bool IsOnboarding() const override { return kind == Kind::Tutorial; }

 private:
  bool ConnectToAuctionRoom(AuctionConnectionService&) override {
    room = script;
    return kind != Kind::Online;
  }

  std::shared_ptr<ScriptedRoom> script;
  Kind kind;
};

}  // namespace

MatchStage::MatchStage(StartAt where) : GameStage(where) {
  if (where == StartAt::FirstFrame) {
    PlayToLobby();
    return;
  }
  LoadConfiguration();
  GetService<CharacterModel>().SetSelectedCharacter("char1");
  Await(GetService<AvatarPhotoBoothView>().EnsureMyselfPhotos());
}

ScriptedRoom& MatchStage::OpenScriptedMatch(MatchKind kind) {
  // A script that the test has already moved past WAITING, as for a rejoin, isn't started a second
  // time.
  if (kind != MatchKind::Online && Script->GetAuctionStatus() == AuctionStatus::WAITING) Script->Start();
  // The counter gives ScriptedMatch1, ScriptedMatch2 and so on, so no registration takes an
  // earlier one's name.
  const std::string scene = Format("ScriptedMatch{0}", ++scriptedMatches);
  // The copied pointer keeps this room alive for the scene even if the test replaces Script later.
  const auto build = [script = Script, kind](Object& root) {
    BuildMatchScene(root.Add<ScriptedController>(script, kind));
  };
  System<Scenes>().Register(scene, build, Layer::Panel);
  Open(scene);
  return *Script;
}

void MatchStage::JoinMatch(const std::string& cityId, const std::string& power) {
  Await(GetService<AuctionConnectionService>().ConnectToNewRoom(cityId, power, ""));
  GetService<SignalBoard>().Publish(AuctionArenaParams{cityId});
  Open(SceneNameConstants::GameMain);
}

void MatchStage::PassUntilLot(int lotIndex, LotStatus status, std::source_location where) {
  constexpr double LongestMatch = 900;
  PassUntil([&] { return Room().GetCurrentLotIndex() == lotIndex && Room().GetCurrentLotStatus() == status; },
            LongestMatch, where);
}

IAuctionRoom& MatchStage::Room() const { return Gavelon::Room(); }

bool MatchStage::HasPlayed(std::string_view sound) {
  const bool isPlaying = KvApp::Audio().IsSoundPlaying(sound);
  // Must follow the query, which would otherwise miss the sound it asks about.
  KvApp::Audio().StopAllSounds(sound);
  return isPlaying;
}

}  // namespace Testing
