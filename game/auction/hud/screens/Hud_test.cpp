#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/ui/Camera.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/hud/HudSignals.h"
#include "game/auction/hud/screens/LotFinishedUI.h"
#include "game/auction/hud/screens/PlayerUIController.h"
#include "game/auction/lots/screens/CameraMover.h"
#include "game/auction/match/PowerUseSignals.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/config/GameConfig.h"
#include "testing/MatchStage.h"

using namespace Gavelon;
using Testing::ScriptedRoom;

namespace {

using Commands = std::vector<std::string>;

class Hud : public testing::Test {
 protected:
  void OpenBidding(int lotIndex = 0) {
    room.OpenLot(lotIndex);
    room.StartBidding();
    stage.Pass(0.6, 0.05);
  }
  void OpenMatchAtBidding() {
    stage.OpenScriptedMatch();
    OpenBidding();
  }
  void Bid(const std::string& playerId) {
    room.Bid(playerId);
    stage.Pass(0.1);
  }

  // Also when it isn't interactable.
  void Press(std::string_view widget) { stage.TapAt(stage.Find(widget)->ScreenBounds().Center()); }
  const std::string& StateOf(std::string_view widget) { return stage.Get<Animator>(widget).State(); }
  bool IsLoaded(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }
  template <class Signal>
  void Dispatch(const Signal& signal) {
    stage.GetService<SignalDispatcher>().Dispatch(signal);
  }

  // The panels that have raised their paddle.
  std::string Leaders() {
    std::string names;
    for (const char* panel : {"Enemy 1", "Enemy 2", "Enemy 3", "Own panel"})
      if (StateOf(panel) == "IsWinning") names += stage.Get<PlayerUIController>(panel).GetPlayerId();
    return names;
  }

  bool Shows(const std::string& panel, const std::string& emoji) {
    const EmojiBalloonUI& balloon = *stage.Get<PlayerUIController>(panel).emojiBalloonUi;
    return balloon.GetObject().Motion.Opacity == 1 &&
           balloon.emojiImg->Style.picture == System<Assets>().ReadPicture("Emojis/" + emoji);
  }

  Testing::MatchStage stage;
  ScriptedRoom& room = *stage.Script;
};

}  // namespace

// ---- the bid button and the price ----

TEST_F(Hud, ATapBidsAgainstTheServerAndThePriceFollows) {
  stage.JoinMatch("City01");
  stage.PassUntilLot(0, LotStatus::PLAY);
  stage.Pass(0.05);
  EXPECT_EQ(stage.TextOf("Price"), "30");
  EXPECT_EQ(stage.TextOf("LotCounter"), "UNIT 1/5");
  stage.Tap("BidButton");
  stage.Pass(0.2);
  EXPECT_EQ(stage.TextOf("Price"), "40");
  EXPECT_EQ(stage.TextOf("Own panel/LastBid"), "40");
  EXPECT_TRUE(stage.Has("You lead!"));
}

TEST_F(Hud, OnlyAPlayerWhoIsBehindAndHasTheMoneyCanBid) {
  int refusals = 0;
  const Subscription counting =
      stage.GetService<SignalDispatcher>().AddListener<OnBidButtonClickedWithoutMoney>([&] { ++refusals; });
  room.State().players["me"].money = 60;
  OpenMatchAtBidding();

  Bid("me");
  stage.Pass(0.5);
  Press("BidButton");
  EXPECT_EQ(StateOf("BidButton"), "Winning");
  EXPECT_EQ(room.Sent, Commands{});

  Bid("ada");  // the next bid is 60
  EXPECT_EQ(stage.TextOf("NextBid"), "60");
  stage.Tap("BidButton");
  EXPECT_EQ(room.Sent, Commands{"bid"});
  EXPECT_EQ(refusals, 0);

  Bid("bo");
  Press("BidButton");
  EXPECT_EQ(StateOf("BidButton"), "NotMoney");
  EXPECT_TRUE(stage.Has("Out of cash"));
  EXPECT_EQ(room.Sent, Commands{"bid"});
  EXPECT_EQ(refusals, 1);

  room.Sell();
  OpenBidding(1);
  room.State().players["me"].money = 0;
  stage.Tap("BidButton");  // a new button is on whatever the money
  EXPECT_EQ(stage.TextOf("LotCounter"), "UNIT 2/5");
}

TEST_F(Hud, TheControlsWaitForTheBiddingAndLeaveASecondAfterTheSale) {
  stage.OpenScriptedMatch();
  room.OpenLot(0);
  stage.Pass(2.6, 0.05);
  EXPECT_TRUE(stage.Has("Gather round"));
  EXPECT_FALSE(stage.Find("BidButton")->IsInteractable());
  EXPECT_FALSE(stage.Find("Emojis")->IsInteractable());

  room.StartBidding();
  EXPECT_TRUE(stage.Find("BidButton")->IsInteractable());
  EXPECT_TRUE(stage.Find("Emojis")->IsInteractable());
  room.Sell();
  stage.Pass(0.9, 0.05);
  EXPECT_TRUE(stage.Has("Nobody?"));
  EXPECT_TRUE(IsLoaded("AuctionUI"));
  stage.Pass(0.2);
  EXPECT_FALSE(IsLoaded("AuctionUI"));
  stage.Pass(1.5, 0.05);
  EXPECT_FALSE(IsLoaded("LotFinishedUI"));
}

TEST_F(Hud, ScreensThatMissedTheSaleWhileLoadingCatchUp) {
  stage.OpenScriptedMatch();
  room.SellLot(0, "ada");  // within one frame
  stage.Pass(1.2, 0.05);
  EXPECT_FALSE(IsLoaded("AuctionUI"));
  EXPECT_TRUE(stage.Has("Sold to Ada!"));
  EXPECT_EQ(Leaders(), "");
  EXPECT_EQ(stage.TextOf("Enemy 1/Money"), "560");
}

TEST_F(Hud, ALeaderWhoRejoinsSeesTheLead) {
  room.Start();
  room.OpenLot(2);
  room.StartBidding();
  room.Bid("me");
  room.IsRejoined = true;
  stage.OpenScriptedMatch(Testing::MatchStage::MatchKind::Online);
  stage.Pass(0.6, 0.05);
  EXPECT_EQ(stage.TextOf("Price"), "40");
  EXPECT_EQ(stage.TextOf("LotCounter"), "UNIT 3/5");
  EXPECT_EQ(Leaders(), "me");
  EXPECT_FALSE(stage.Find("BidButton")->IsInteractable());
  stage.PassUntilShown("Do I hear $50?", 2);
}

// ---- the auctioneer ----

TEST_F(Hud, TheAuctioneerCountsDownUntilABidOrTheSale) {
  room.State().players["ada"].name = "<b>Ada</b>";
  OpenMatchAtBidding();
  EXPECT_TRUE(stage.HasPlayed("loc_storage_auctioneer_initial_offer"));
  const auto gavel = [&] { return stage.Find("Gavel")->GetObject().Motion.Rotation; };
  const float resting = gavel();

  room.CountDown();
  EXPECT_TRUE(stage.HasPlayed("loc_storage_auctioneer_once"));
  stage.Pass(1.6, 0.05);  // past his first call, which must not interrupt the count
  EXPECT_EQ(stage.TextOf("Speech"), "Going once...");
  EXPECT_EQ(stage.TextOf("Countdown"), "1");
  const float once = gavel();
  EXPECT_GT(once, resting);

  room.CountDown();
  EXPECT_TRUE(stage.HasPlayed("loc_storage_auctioneer_twice"));
  stage.Pass(0.5, 0.05);
  EXPECT_EQ(stage.TextOf("Speech"), "Going twice...");
  EXPECT_EQ(stage.TextOf("Countdown"), "2");
  EXPECT_GT(gavel(), once);

  room.Bid("ada");
  stage.Pass(0.45);
  EXPECT_FALSE(stage.HasPlayed("loc_storage_auctioneer_priceup"));
  stage.Pass(0.1);
  EXPECT_TRUE(stage.HasPlayed("loc_storage_auctioneer_priceup"));
  EXPECT_EQ(stage.TextOf("Speech"), "Do I hear $50?");
  EXPECT_EQ(stage.Find("Countdown")->GetObject().Motion.Opacity, 0);
  EXPECT_EQ(gavel(), resting);

  room.Sell();
  EXPECT_TRUE(stage.HasPlayed("loc_storage_auctioneer_sold"));
  stage.Pass(0.5, 0.05);
  EXPECT_EQ(stage.TextOf("Speech"), "Sold to <b>Ada</b>!");
  EXPECT_LT(gavel(), resting);
}

TEST_F(Hud, TheSalePanelNamesTheWinnerThePriceAndTheProfit) {
  stage.OpenScriptedMatch(Testing::MatchStage::MatchKind::Tutorial);
  room.SellLot(0, "ada");
  stage.Pass(3.5, 0.05);
  EXPECT_EQ(stage.TextOf("Sale/Winner"), "Ada");
  EXPECT_EQ(stage.TextOf("PaidAmount"), "40");
  EXPECT_EQ(stage.TextOf("ProfitAmount"), "178");
  const PicturePtr morton = System<Assets>().ReadPicture("Characters/Portrait/Morton_Portrait");
  EXPECT_EQ(stage.Get<Image>("Sale/Avatar").Style.picture, morton);
  EXPECT_EQ(stage.Get<Image>("Enemy 1/Avatar").Style.picture, morton);
}

// ---- the players' panels ----

TEST_F(Hud, ThePanelsFindOpponentsWhoJoinLaterAndLeaveAfterTheLastLot) {
  const auto everybody = room.State().players;
  room.State().players = {};
  room.State().players["me"] = *everybody.Find("me");
  stage.OpenScriptedMatch(Testing::MatchStage::MatchKind::Online);
  for (const char* id : {"ada", "bo"}) room.State().players[id] = *everybody.Find(id);
  room.State().players["bo"].powers["stop"] = {"stop", 0, 1};
  room.Start();
  stage.Pass(8, 0.1);
  OpenBidding(4);
  EXPECT_EQ(stage.TextOf("Enemy 1/Name"), "Ada");
  EXPECT_EQ(stage.TextOf("Enemy 2/Name"), "Bo");
  EXPECT_FALSE(stage.Find("Enemy 3"));
  EXPECT_FALSE(stage.Find("Enemy 1/Power"));
  EXPECT_TRUE(stage.Find("Enemy 2/Power"));

  room.Sell();
  stage.Pass(1.5, 0.1);
  EXPECT_TRUE(stage.Has("Ada"));
  stage.Pass(1.5, 0.1);
  EXPECT_FALSE(stage.Has("Ada"));
}

TEST_F(Hud, ThePanelsFollowTheLeadAndShowTheMoneyAtTheSale) {
  OpenMatchAtBidding();
  EXPECT_EQ(stage.TextOf("Enemy 1/LastBid"), "Nope");
  Bid("me");
  EXPECT_EQ(Leaders(), "me");
  EXPECT_TRUE(stage.HasPlayed("sfx_player_bid"));

  room.Bid("ada");  // three bids in one frame
  room.Bid("bo");
  Bid("ada");
  EXPECT_EQ(Leaders(), "ada");
  EXPECT_EQ(stage.TextOf("Enemy 1/LastBid"), "70");
  EXPECT_TRUE(stage.HasPlayed("loc_storage_NPC_character02_bid"));
  Dispatch(OnChangeBidOwnerSignal{"ada"});
  EXPECT_FALSE(stage.HasPlayed("loc_storage_NPC_character02_bid"));

  room.Sell();
  EXPECT_TRUE(stage.HasPlayed("loc_storage_NPC_character02_celebration"));
  stage.Pass(1, 0.05);
  EXPECT_EQ(Leaders(), "");
  EXPECT_FALSE(stage.Find("Enemy 1/LastBid"));
  EXPECT_EQ(stage.TextOf("Enemy 1/Money"), "530");

  OpenBidding(1);
  Bid("ada");
  EXPECT_EQ(Leaders(), "ada");
  Bid("me");
  room.Sell();
  EXPECT_FALSE(stage.HasPlayed("loc_storage_NPC_character02_celebration"));
}

TEST_F(Hud, SkillsShowTheirBadgesAtTheFirstLotAndAnXRayWheneverItHasWorked) {
  PlayerState& ada = room.State().players["ada"];
  ada.character = "char8";  // x-ray and pocket money
  ada.money = 750;
  const auto shows = [&](std::string_view badge) { return StateOf(badge) != "Hidden"; };
  stage.OpenScriptedMatch();
  room.OpenLot(0);
  stage.Pass(0.6, 0.05);
  room.StartBidding();
  stage.Pass(0.25);
  EXPECT_EQ(stage.TextOf("Enemy 1/Money"), "600");
  stage.Pass(1, 0.05);
  EXPECT_EQ(stage.TextOf("Enemy 1/Money"), "750");
  EXPECT_TRUE(shows("Enemy 1/Skill xray") && shows("Enemy 1/Skill pimpmybid"));
  EXPECT_FALSE(shows("Own panel/Skill xray") || shows("Own panel/Skill pimpmybid"));

  room.Sell();
  stage.Pass(2, 0.1);
  auto& board = stage.GetService<SignalBoard>();
  board.Publish(OnPlayerPassiveSkillSignal{"me", "xray"});
  OpenBidding(1);
  EXPECT_FALSE(shows("Enemy 1/Skill xray") || shows("Enemy 1/Skill pimpmybid"));
  EXPECT_TRUE(shows("Own panel/Skill xray"));
  EXPECT_FALSE(board.HasPublishedSignal<OnPlayerPassiveSkillSignal>());
}

TEST_F(Hud, PocketMoneyCountsUpFromTheMinimumOfAnEventToo) {
  room.City = "event01";
  room.State().players["ada"].character = "char8";
  room.State().players["ada"].money = 1875;
  stage.OpenScriptedMatch();
  room.OpenLot(0);
  stage.Pass(0.6, 0.05);
  EXPECT_EQ(stage.TextOf("Enemy 1/Money"), "1500");
}

TEST_F(Hud, APanelSurvivesAnUnknownCharacterPowerAndEmoji) {
  room.State().players["ada"].character = "nobody";
  room.State().players["ada"].powers["wand"] = {"wand", 0, 1};
  stage.ExpectLog("Invalid Character Id! nobody");
  stage.ExpectLog("Failed to load power asset! wand ");
  stage.ExpectLog("emoji_unknown");
  OpenMatchAtBidding();
  Dispatch(OnArriveEmojiSignal{"ada", "emoji_unknown"});
  Bid("ada");
  EXPECT_EQ(Leaders(), "ada");
  EXPECT_FALSE(stage.Find("Enemy 1/Power"));
  EXPECT_EQ(StateOf("Enemy 1/Balloon"), "Hidden");
}

// ---- the zoom ----

TEST_F(Hud, TheZoomWorksDuringTheBidding) {
  stage.OpenScriptedMatch();
  room.OpenLot(0);
  stage.Pass(3, 0.05);
  EXPECT_FALSE(stage.Find("Zoom"));
  room.StartBidding();
  stage.Pass(1, 0.05);
  const float rest = Camera::Main()->Eye().z;
  const auto press = [&] {
    System<Input>().PointerDown(stage.Get<Widget>("Zoom").ScreenBounds().Center());
    stage.Pass(1, 0.05);
    EXPECT_EQ(Camera::Main()->Eye().z, rest + CameraMover::Main()->InspectPositions.z);
    EXPECT_LT(Camera::Main()->Eye().x, 0);
  };
  press();
  System<Input>().PointerUp({});
  stage.Pass(1, 0.05);
  EXPECT_EQ(Camera::Main()->Eye().z, rest);
  EXPECT_FALSE(stage.Has("Hold to zoom"));
  stage.Tap("Zoom");
  stage.Pass(0.2, 0.05);
  EXPECT_TRUE(stage.Has("Hold to zoom"));

  press();
  Dispatch(StopPowerEnemySelectionBeginSignal{});
  stage.Pass(1, 0.05);
  EXPECT_FALSE(stage.Find("Zoom"));
  EXPECT_EQ(Camera::Main()->Eye().z, rest) << "the button went away under the finger";
  Dispatch(StopPowerEnemySelectionEndSignal{});
  EXPECT_TRUE(stage.Find("Zoom"));
}

// ---- emojis ----

TEST_F(Hud, AnEmojiAppearsOnlyWhenTheRoomReturnsItAndANewOneStartsTheTimeAgain) {
  stage.GetService<GameConfigRepository>().AddConfig({.EmojiExibitionMs = 500});  // shown for a second
  OpenMatchAtBidding();
  stage.Tap("Emojis");
  stage.Pass(0.3);
  stage.Tap("emoji_cry");
  Press("emoji_cry");  // the tray is closing
  stage.Pass(0.3);
  EXPECT_EQ(room.Sent, Commands{"emoji emoji_cry"});
  EXPECT_FALSE(Shows("Own panel", "emoji_cry"));

  Dispatch(OnArriveEmojiSignal{"me", "emoji_cry"});
  stage.Pass(0.8);
  EXPECT_TRUE(Shows("Own panel", "emoji_cry"));
  EXPECT_FALSE(Shows("Enemy 1", "emoji_cry"));
  Dispatch(OnArriveEmojiSignal{"me", "emoji_cool"});
  stage.Pass(0.8);
  EXPECT_TRUE(Shows("Own panel", "emoji_cool"));
  stage.Pass(0.4);
  EXPECT_FALSE(Shows("Own panel", "emoji_cool"));
}

TEST_F(Hud, ABidTheZoomAndTheBackKeyCloseThePicker) {
  OpenMatchAtBidding();
  const std::function<void()> closers[] = {[&] { stage.PressBack(); }, [&] { stage.Tap("BidButton"); },
                                           [&] { Dispatch(InspectControllerZoomInSignal{}); },
                                           [&] { stage.Tap("Emojis"); }, [&] { stage.PressBack(); }};
  for (const auto& close : closers) {
    stage.Tap("Emojis");
    stage.Pass(0.25, 0.05);
    EXPECT_EQ(StateOf("EmojiPicker"), "Pressed");
    close();
    stage.Pass(0.25, 0.05);
    EXPECT_EQ(StateOf("EmojiPicker"), "Normal");
  }
}

TEST_F(Hud, TheTrayAndTheBalloonsLeaveTheFiguresInSight) {
  OpenMatchAtBidding();
  Bid("ada");
  room.CountDown();
  stage.Tap("Emojis");
  Dispatch(OnArriveEmojiSignal{"ada", "emoji_cry"});
  stage.Pass(0.5, 0.05);
  for (const auto& [figure, text] : {std::pair{"Price", "40"}, {"Countdown", "1"}, {"Enemy 1/Money", "600"}})
    EXPECT_EQ(stage.TextOf(figure), text);
}
