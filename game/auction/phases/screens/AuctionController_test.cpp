#include "game/auction/phases/screens/AuctionController.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/drawing/Pictures.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "game/auction/hud/HudSignals.h"
#include "game/auction/phases/screens/MatchScenes.h"
#include "game/auction/phases/screens/WaitingRoom.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/router/RouterService.h"
#include "game/progression/milestones/MilestoneConfig.h"
#include "testing/MatchStage.h"

namespace Gavelon {
namespace {

using Lines = std::vector<std::string>;
using Kind = Testing::MatchStage::MatchKind;

class MatchTest : public testing::Test {
 protected:
  // The screens of single phases that are open, from the bottom.
  static Lines PhaseScreens() {
    Lines names;
    for (const auto& root : System<Scenes>().Roots())
      if (root->Name.ends_with("UI")) names.push_back(root->Name);
    return names;
  }
  void PassUntilRouter() {
    stage.PassUntil([] { return System<Scenes>().IsLoaded(RouterService::SceneName); });
  }

  Testing::MatchStage stage;
  Testing::ScriptedRoom& room = *stage.Script;
};

TEST_F(MatchTest, LeadsFromTheWaitingRoomThroughTheCardsToReadiness) {
  room.State().players["bo"].name = "<b>Bo";
  room.State().players["cy"].trophies = 1'000'000;
  const auto seated = std::exchange(room.State().players, {});
  room.State().players["me"] = *seated.Find("me");
  room.Connection = {.CityId = "City01"};
  BuildConfig::EnableDebugging();
  int laterBackKeys = 0;
  const Subscription below = KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent([&] { ++laterBackKeys; });
  stage.OpenScriptedMatch(Kind::Online);
  const auto countTrucks = [&] {
    stage.Pass(1);
    return std::ranges::count(System<Scenes>().FindAll<Animator>(), true, [](Animator* motion) {
      return motion->GetObject().Name == "Truck" && motion->State() == "Idle";
    });
  };
  EXPECT_EQ(countTrucks(), 0);
  EXPECT_EQ(stage.TextOf("RoomId"), "RoomId: scripted");
  room.State().players = seated;
  EXPECT_EQ(countTrucks(), 3);
  room.State().players.erase("ada");
  EXPECT_EQ(countTrucks(), 2);

  room.State().players = seated;
  room.Start();
  KvBackKeyManager::Instance().HandleBackKey();  // too late, in the very frame of the start
  stage.PassUntilShown("Doors open!");
  stage.PressBack();
  EXPECT_EQ(laterBackKeys, 1);
  EXPECT_EQ(PhaseScreens(), Lines{}) << "the cards wait for the gate";
  stage.PassUntil([] { return PhaseScreens() == Lines{"MatchmakingUI"}; });
  EXPECT_TRUE(KvApp::Audio().IsSoundPlaying(BGMFiles::Auction));
  EXPECT_EQ(std::ranges::count_if(stage.Events, [](auto& event) { return event.starts_with("match_started"); }), 1);
  stage.Pass(3.5);
  const std::string highestLevel = std::to_string(stage.GetService<MilestoneRepository>().GetAllConfigs().size());
  EXPECT_EQ(stage.Texts(), (Lines{"Me", "2", "Ada", "2", "<b>Bo", "2", "Cy", highestLevel}));
  EXPECT_EQ(room.Sent, Lines{});
  stage.Pass(0.6);
  EXPECT_EQ(room.Sent, Lines{"ready"});
  EXPECT_EQ(PhaseScreens(), Lines{});
  EXPECT_FALSE(stage.Find("WaitingRoom"));
  EXPECT_EQ(KvPlayerPrefs::Get("AUCTIONS_PLAYED", 0), 1);
}

TEST_F(MatchTest, HidesTheLevelsInAnEvent) {
  stage.GetService<SignalBoard>().Publish(AuctionArenaParams{.IsEvent = true});
  room.Start();
  stage.OpenScriptedMatch(Kind::Online);
  stage.Pass(3);
  EXPECT_EQ(stage.Texts(), (Lines{"Me", "Ada", "Bo", "Cy"}));
}

TEST_F(MatchTest, ARejoinDrawsOnlyTheMissingFacesAndTheCardsWaitForThem) {
  room.IsRejoined = true;
  room.Start();
  const auto openAndReadLastFace = [&] {
    stage.OpenScriptedMatch(Kind::Online);
    stage.Pass(2, 0.05);
    return stage.Get<Image>("Card/Avatar").Style.picture;
  };
  const PicturePtr face = openAndReadLastFace();
  ASSERT_TRUE(face);
  EXPECT_EQ(face, stage.GetService<AvatarController>().GetTexture("3", AvatarImageSize::MEDIUM));
  EXPECT_EQ(openAndReadLastFace(), face);
  EXPECT_EQ(stage.GetService<AvatarController>().GetTexture("3", AvatarImageSize::MEDIUM), face);
}

TEST_F(MatchTest, ShowsTheScreensOfEachPhaseInTime) {
  stage.OpenScriptedMatch();
  room.OpenLot(0);
  stage.Pass(1.9);
  EXPECT_EQ(PhaseScreens(), Lines{});
  stage.Pass(0.2);
  EXPECT_EQ(PhaseScreens(), (Lines{"InspectUI", "AuctionUI", "AuctioneerUI"}));
  room.StartBidding();
  stage.Pass(0.6);
  EXPECT_EQ(PhaseScreens(), (Lines{"AuctionUI", "AuctioneerUI"}));

  room.Bid("me");
  room.Sell();
  stage.Pass(1.9);
  EXPECT_FALSE(System<Scenes>().IsLoaded("LotFinishedUI"));
  stage.Pass(0.2);
  EXPECT_TRUE(System<Scenes>().IsLoaded("LotFinishedUI"));
  stage.Pass(3.8);
  EXPECT_EQ(PhaseScreens(), Lines{"LotFinishedUI"});
  stage.Pass(0.2);
  EXPECT_EQ(PhaseScreens(), Lines{});

  room.OpenLot(1);  // an inspection that is over before its screen, and no bid
  stage.Pass(1);
  room.StartBidding();
  stage.Pass(1.2);
  EXPECT_EQ(PhaseScreens(), (Lines{"AuctionUI", "AuctioneerUI"}));
  room.Sell();
  stage.Pass(3);
  EXPECT_EQ(PhaseScreens(), Lines{});
  EXPECT_EQ(KvPlayerPrefs::Get("LOCKERS_BOUGHT", 0), 1);
}

TEST_F(MatchTest, CatchesUpWithLotsThatPassedWithoutAConnection) {
  stage.OpenScriptedMatch();
  room.OpenLot(0);
  stage.Pass(3);
  room.IsCut = true;
  room.SellLot(0, "me");
  room.SellLot(1, "me");
  room.OpenLot(2);
  room.IsCut = false;
  room.StartBidding();
  for (double pause : {0.1, 3.0, 7.0}) {
    stage.Pass(pause);
    EXPECT_EQ(PhaseScreens(), (Lines{"AuctionUI", "AuctioneerUI"}));
  }

  room.Bid("ada");  // the next lot opens while the sale is still shown
  room.Sell();
  stage.Pass(3);
  room.OpenLot(3);
  stage.Pass(0.1);
  EXPECT_EQ(PhaseScreens(), Lines{});
  stage.Pass(5);
  EXPECT_EQ(PhaseScreens(), (Lines{"InspectUI", "AuctionUI", "AuctioneerUI"}));

  room.IsCut = true;  // the connection returns between two lots
  room.SellLot(3, "ada");
  room.SellLot(4, "ada");
  room.IsCut = false;
  room.Announce();
  stage.Pass(0.1);
  EXPECT_EQ(PhaseScreens(), Lines{});
  stage.Pass(2.2);
  EXPECT_EQ(PhaseScreens(), Lines{"LotFinishedUI"});
  EXPECT_EQ(KvPlayerPrefs::Get("LOCKERS_BOUGHT", 0), 2);
}

TEST_F(MatchTest, ResumesARejoinedMatchWhereItIs) {
  room.IsRejoined = true;
  room.Start();
  room.OpenLot(0);
  room.StartBidding();
  stage.OpenScriptedMatch(Kind::Online);
  stage.Pass(0.1);
  EXPECT_EQ(PhaseScreens(), (Lines{"AuctionUI", "AuctioneerUI", "MatchmakingUI"}));
  EXPECT_FALSE(stage.Find("WaitingRoom"));

  room.Sell();
  for (const unsigned lot : {0, 1}) {  // before and after the room has moved on from the sold lot
    room.State().currentLot = lot;
    room.Sent.clear();
    stage.OpenScriptedMatch(Kind::Online);
    stage.Pass(0.1);
    EXPECT_EQ(PhaseScreens(), Lines{});
    EXPECT_EQ(room.Sent, Lines{"ready"});
  }

  room.OpenLot(1);
  stage.OpenScriptedMatch(Kind::Online);
  stage.Pass(2.1);
  EXPECT_EQ(PhaseScreens(), (Lines{"InspectUI", "AuctionUI", "AuctioneerUI"}));

  room.SellLot(4, "ada");
  stage.OpenScriptedMatch(Kind::Online);
  room.SendRewards();
  stage.PassUntil([] { return System<Scenes>().IsLoaded("ResultsScene"); });
  EXPECT_FALSE(KvPlayerPrefs::HasKey("AUCTIONS_PLAYED"));
}

TEST_F(MatchTest, SendsBidsOnlyDuringTheBidding) {
  stage.OpenScriptedMatch();
  const auto press = [&] {
    stage.GetService<SignalDispatcher>().Dispatch<OnBidButtonClicked>();
    stage.GetService<SignalDispatcher>().Dispatch(OnSelectEmojiSignal{"emoji_cry"});
  };
  room.OpenLot(0);
  press();
  room.StartBidding();
  press();
  room.Sell();
  press();
  EXPECT_EQ(room.Sent, (Lines{"emoji emoji_cry", "bid", "emoji emoji_cry", "emoji emoji_cry"}));
}

TEST_F(MatchTest, NamesTheAvatarsByTheOrderOfTheSeats) {
  for (const auto& [kind, first] : {std::pair{Kind::Running, "1"}, {Kind::Tutorial, "Morton"}}) {
    stage.OpenScriptedMatch(kind);
    Lines ids;
    for (const char* player : {"me", "ada", "bo", "cy", "stranger"})
      ids.push_back(AuctionController::GetInstance()->GetPlayerAvatarId(room.GetPlayerDataById(player)));
    EXPECT_EQ(ids, (Lines{"myself", first, "2", "3", "myself"}));
  }
}

// A match without a server, as the tutorial plays it.
class OfflineController final : public AuctionController {
 public:
  explicit OfflineController(std::shared_ptr<IAuctionRoom> itsRoom) { room = std::move(itsRoom); }
  bool IsOnboarding() const override { return true; }

  Lines reports;

 private:
  bool ConnectToAuctionRoom(AuctionConnectionService&) override { return true; }
  void LogMatchStartedEvent() override { reports.emplace_back("started"); }
  void LogMatchFinished() override { reports.emplace_back("finished"); }
};

TEST_F(MatchTest, ASubclassPlaysARoomThatIsEmptyAtFirstThroughToTheResults) {
  AuctionState filled = std::exchange(room.State(), {});
  filled.lots.resize(1);
  room.City = "city";
  System<Scenes>().Register(
      "Offline", [&](Object& root) { BuildMatchScene(root.Add<OfflineController>(stage.Script)); }, Layer::Panel);
  stage.Open("Offline");
  auto& match = *System<Scenes>().FindFirst<OfflineController>();
  EXPECT_TRUE(stage.Find("WaitingRoom"));
  EXPECT_FALSE(stage.Find("Cancel"));
  EXPECT_FALSE(stage.Find("RoomId")) << "it is for testers";

  room.State() = filled;
  room.Start();
  stage.Await(match.waitingPanel->Opened());
  room.OpenLot(0);
  room.StartBidding();
  stage.Pass(1, 0.1);
  stage.Tap("BidButton");
  room.Bid("ada");
  room.Sell();
  room.SendRewards();
  stage.Pass(7, 0.1);
  const auto& rival = stage.Get<Image>("Place1/Avatar");
  EXPECT_EQ(rival.Style.picture->Key, HardcodedContent::MortonFullAddressable);
  EXPECT_EQ(PictureBounds(rival.Bounds(), rival.Style).height, rival.Bounds().height) << "as tall as the others";
  EXPECT_EQ(room.Sent, (Lines{"bid", "leave"}));
  EXPECT_EQ(match.reports, Lines{"finished"});
}

TEST_F(MatchTest, GoesToTheRouterWithoutARoom) {
  stage.ExpectLog("There is no connected auction room!");
  System<Scenes>().Load("GameScene");
  PassUntilRouter();
  EXPECT_FALSE(AuctionController::GetInstance());
  EXPECT_FALSE(KvPlayerPrefs::HasKey("AUCTIONS_PLAYED"));
}

}  // namespace
}  // namespace Gavelon
