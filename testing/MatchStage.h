#pragma once

#include <memory>
#include <string>

#include "testing/GameStage.h"
#include "testing/ScriptedRoom.h"

namespace Testing {

// A GameStage for the screens of a match. The configuration is loaded, and the player has a character and an avatar.
//
//   MatchStage stage;                              // every step by hand: see ScriptedRoom
//   ScriptedRoom& room = stage.OpenScriptedMatch();
//   room.OpenLot(0);
//   room.StartBidding();
//
//   MatchStage stage;                              // against the bots of the local services
//   stage.JoinMatch("City01");
//   stage.PassUntilLot(0, LotStatus::PLAY);
class MatchStage : public GameStage {
 public:
  explicit MatchStage(StartAt where = StartAt::SignedIn);

  // The room of the next scripted match. Change it before the scene opens, for a rejoin or other players.
  std::shared_ptr<ScriptedRoom> Script = std::make_shared<ScriptedRoom>();
  enum class MatchKind {
    Running,   // starts the match first, unless it runs; no waiting room and no cards
    Online,    // as with a server: the waiting room until the match starts, the cards, readiness
    Tutorial,  // as Running, with IsOnboarding; a collected lot waits for `CanGotoResult`
  };
  ScriptedRoom& OpenScriptedMatch(MatchKind kind = MatchKind::Running);

  // Takes a seat and opens the match's scene, which shows the waiting room.
  void JoinMatch(const std::string& cityId = "City01", const std::string& power = "");
  // Lets time pass until the room's current lot is this one, in this phase.
  void PassUntilLot(int lotIndex, Gavelon::LotStatus status,
                    std::source_location where = std::source_location::current());

  // Of the open match.
  Gavelon::IAuctionRoom& Room() const;

  // Whether the sound is playing. Stops it, so that the next call tells whether it has started again.
  bool HasPlayed(std::string_view sound);

 private:
  int scriptedMatches = 0;
};

}  // namespace Testing
