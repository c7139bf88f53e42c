/*
 * Plays matches with a scripted room and checks which screens are open, which commands reach the
 * room and which counters are stored. The tests change the state of the room, let time pass on the
 * stage and then look. Delays are checked in pairs, shortly before and shortly after the moment at
 * which something should happen, so changing a delay in the screens means changing the pauses
 * here.
 */
#include "game/auction/match/screens/AuctionController.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/motion/Animator.h"
#include "engine/ui/Image.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/hud/HudSignals.h"
#include "game/characters/avatars/AvatarController.h"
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
    // The order is that of the loaded roots. Scenes with other endings, such as "ResultsScene",
    // don't count as phases.
    Lines names;
    for (const auto& root : System<Scenes>().Roots())
      if (root->Name.ends_with("UI")) names.push_back(root->Name);
    return names;
  }
  long CountSent(std::string_view command) const { return std::ranges::count(room.Sent, command); }
  void PassUntilRouter() {
    stage.PassUntil([] { return System<Scenes>().IsLoaded(RouterService::SceneName); });
  }

  Testing::MatchStage stage;
  Testing::ScriptedRoom& room = *stage.Script;
};

TEST_F(MatchTest, LeadsFromTheWaitingRoomThroughTheCardsToReadiness) {
  // The tag must appear as typed instead of styling the name. The trophies of Cy are meant to
  // exceed the last milestone, so the card shows the highest level.
  room.State().players["bo"].name = "<b>Bo";
  room.State().players["cy"].trophies = 1'000'000;
  // Keeps the full table aside and leaves only the local player, so that the others can arrive
  // while the waiting room is open.
  const auto seated = std::exchange(room.State().players, {});
  room.State().players["me"] = *seated.Find("me");
  stage.OpenScriptedMatch(Kind::Online);
  // Each call lets a second pass first, in which a truck can come to rest or leave. Only trucks in
  // "Idle" count.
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
  stage.Pass(0.1);
  stage.PressBack();  // too late
  stage.PassUntil([] { return PhaseScreens() == Lines{"MatchmakingUI"}; });
  stage.Pass(3.5);
  const std::string highestLevel = std::to_string(stage.GetService<MilestoneRepository>().GetAllConfigs().size());
  EXPECT_EQ(stage.Texts(), (Lines{"Me", "2", "Ada", "2", "<b>Bo", "2", "Cy", highestLevel}));
  EXPECT_EQ(stage.Get<Image>("Card/Avatar").Style.picture,
            stage.GetService<AvatarController>().GetTexture("3", AvatarImageSize::MEDIUM));
  // The room hears "ready" only when the cards are done, between 3.5 and 4.1 seconds after they
  // appeared.
  EXPECT_EQ(room.Sent, Lines{});
  stage.Pass(0.6);
  EXPECT_EQ(room.Sent, Lines{"ready"});
  EXPECT_EQ(PhaseScreens(), Lines{});
  EXPECT_FALSE(stage.Find("WaitingRoom"));
  EXPECT_EQ(KvPlayerPrefs::Get("AUCTIONS_PLAYED", 0), 1);
}

TEST_F(MatchTest, HidesTheLevelsInAnEvent) {
  // The same cards as in the test before, but the levels between the names are gone.
  stage.GetService<SignalBoard>().Publish(AuctionArenaParams{.IsEvent = true});
  room.Start();
  stage.OpenScriptedMatch(Kind::Online);
  stage.Pass(3);
  EXPECT_EQ(stage.Texts(), (Lines{"Me", "Ada", "Bo", "Cy"}));
}

TEST_F(MatchTest, ShowsTheScreensOfEachPhaseInTime) {
  stage.OpenScriptedMatch();
  room.OpenLot(0);
  // The screens of a lot come about 2 seconds after it opens: not yet at 1.9, but there at 2.1.
  stage.Pass(1.9);
  EXPECT_EQ(PhaseScreens(), Lines{});
  stage.Pass(0.2);
  EXPECT_EQ(PhaseScreens(), (Lines{"InspectUI", "AuctionUI", "AuctioneerUI"}));
  room.StartBidding();
  stage.Pass(0.6);
  EXPECT_EQ(PhaseScreens(), (Lines{"AuctionUI", "AuctioneerUI"}));

  room.Bid("me");
  room.Sell();
  // The screen of the won lot also comes after about 2 seconds. It is still alone at 1.9 + 0.2 +
  // 3.8 = 5.9 seconds after the sale and gone at 6.1.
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
  // The bidding starts after 1 second, before the screens are due, so InspectUI must not appear at
  // all.
  room.StartBidding();
  stage.Pass(2);
  EXPECT_EQ(PhaseScreens(), (Lines{"AuctionUI", "AuctioneerUI"}));
  room.Sell();
  // A won lot would show LotFinishedUI by now. Without a bid there is none, and the count of
  // bought lots stays at 1.
  stage.Pass(3);
  EXPECT_EQ(PhaseScreens(), Lines{});
  EXPECT_EQ(KvPlayerPrefs::Get("LOCKERS_BOUGHT", 0), 1);
}

TEST_F(MatchTest, CatchesUpWithLotsThatPassedWithoutAConnection) {
  stage.OpenScriptedMatch();
  room.OpenLot(0);
  stage.Pass(3);
  // Two lots are won and a third opens while the connection is cut. The match must go straight to
  // the bidding of the third.
  room.IsCut = true;
  room.SellLot(0, "me");
  room.SellLot(1, "me");
  room.OpenLot(2);
  room.IsCut = false;
  room.StartBidding();
  // The checks spread over 10 seconds, so a screen for one of the missed sales would be noticed
  // even if it came late.
  for (double pause : {0.1, 3.0, 7.0}) {
    stage.Pass(pause);
    EXPECT_EQ(PhaseScreens(), (Lines{"AuctionUI", "AuctioneerUI"}));
  }
  // The missed wins have no screen of their own but still count as bought.
  EXPECT_EQ(KvPlayerPrefs::Get("LOCKERS_BOUGHT", 0), 2);

  room.Bid("ada");  // the next lot opens while the sale is still shown
  room.Sell();
  stage.Pass(3);
  room.OpenLot(3);
  stage.Pass(0.1);
  // Ada's win shows no LotFinishedUI, and the screens of the next lot have to wait for the sale to
  // end.
  EXPECT_EQ(PhaseScreens(), Lines{});
  stage.Pass(5);
  EXPECT_EQ(PhaseScreens(), (Lines{"InspectUI", "AuctionUI", "AuctioneerUI"}));
}

TEST_F(MatchTest, ResumesARejoinedMatchWhereItIs) {
  // The state is set before the match opens, as after a return. Each block below moves the room on
  // and opens the match again in another phase.
  room.IsRejoined = true;
  room.Start();
  room.OpenLot(0);
  room.StartBidding();
  stage.OpenScriptedMatch(Kind::Online);
  stage.Pass(0.1);
  EXPECT_EQ(PhaseScreens(), (Lines{"AuctionUI", "AuctioneerUI", "MatchmakingUI"}));
  EXPECT_FALSE(stage.Find("WaitingRoom"));

  room.Sell();
  stage.OpenScriptedMatch(Kind::Online);
  stage.Pass(0.1);
  EXPECT_EQ(PhaseScreens(), Lines{});
  // The room keeps its list of commands across the openings, so the test asks for at least one.
  EXPECT_GE(CountSent("ready"), 1);

  room.OpenLot(1);
  stage.OpenScriptedMatch(Kind::Online);
  stage.Pass(2.1);
  EXPECT_EQ(PhaseScreens(), (Lines{"InspectUI", "AuctionUI", "AuctioneerUI"}));

  room.SellLot(4, "ada");
  stage.OpenScriptedMatch(Kind::Online);
  room.SendRewards();
  stage.PassUntil([] { return System<Scenes>().IsLoaded("ResultsScene"); });
  // A match that is rejoined doesn't count as played again.
  EXPECT_FALSE(KvPlayerPrefs::HasKey("AUCTIONS_PLAYED"));
}

TEST_F(MatchTest, SendsBidsOnlyDuringTheBidding) {
  stage.OpenScriptedMatch();
  // Tries a bid and an emoji at once. Of the three calls below only the second may send a bid,
  // while the emoji goes out in each phase.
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
  // The first rival has a name of its own in the tutorial and a number otherwise. The others are
  // numbered by their seats, and an id without a seat gives the same "myself" as the local player.
  for (const auto& [kind, first] : {std::pair{Kind::Running, "1"}, {Kind::Tutorial, "Morton"}}) {
    stage.OpenScriptedMatch(kind);
    Lines ids;
    for (const char* player : {"me", "ada", "bo", "cy", "stranger"})
      ids.push_back(AuctionController::GetInstance()->GetPlayerAvatarId(room.GetPlayerDataById(player)));
    EXPECT_EQ(ids, (Lines{"myself", first, "2", "3", "myself"}));
  }
}

TEST_F(MatchTest, GoesToTheRouterWithoutARoom) {
  // The message is announced beforehand because the scene is loaded here without a room.
  stage.ExpectLog("There is no connected auction room!");
  System<Scenes>().Load("GameScene");
  PassUntilRouter();
  // No controller may be left behind, and a match that never began must not count as played.
  EXPECT_FALSE(AuctionController::GetInstance());
  EXPECT_FALSE(KvPlayerPrefs::HasKey("AUCTIONS_PLAYED"));
}

}  // namespace
}  // namespace Gavelon
