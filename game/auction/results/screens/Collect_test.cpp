#include <gtest/gtest.h>

#include "engine/data/Enum.h"
#include "engine/data/Format.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/lots/screens/ItemInfo.h"
#include "game/auction/lots/screens/LotController.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/results/CollectSignals.h"
#include "game/auction/results/screens/CollectUI.h"
#include "game/auction/results/screens/ItemCollectUi.h"
#include "game/auction/results/screens/ProfitCounter.h"
#include "game/core/items/ItemPriceCalculator.h"
#include "testing/MatchStage.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;
using Kind = Testing::MatchStage::MatchKind;

class CollectTest : public testing::Test {
 protected:
  CollectTest() {
    auto& signals = stage.GetService<SignalDispatcher>();
    signals.AddListener<OnLotCollectStart>(listening, [this](auto& lot) { Note("start", lot.LotIndex); });
    signals.AddListener<OnLotCollectAll>(listening, [this](auto& lot) { Note("all", lot.LotIndex); });
    signals.AddListener<OnCollectItemSignal>(listening, [this](auto& signal) { items.push_back(signal.Item.Id); });
  }
  void Note(const char* step, int lotIndex) { steps.push_back(Format("{0} {1}", step, lotIndex)); }

  static bool IsOpen(const char* scene) { return System<Scenes>().IsLoaded(scene); }
  void PassCoarselyUntil(const std::function<bool()>& condition, double limit = 30) {
    for (double time = 0; time < limit && !condition(); time += 0.1) stage.Pass(0.1, 0.1);
    ASSERT_TRUE(condition());
  }
  void PassUntilPanel() {
    PassCoarselyUntil([] { return !IsOpen("CollectUI"); });
    PassCoarselyUntil([] { return IsOpen("CollectUI"); });
    stage.Pass(1.5, 0.1);  // the door rises
  }
  void WinTheOnlyLot(Kind kind = Kind::Running) {
    room.State().lots.resize(1);
    stage.OpenScriptedMatch(kind).SellLot(0, "me");
    room.SendRewards();
    PassUntilPanel();
  }
  void PassUntilCounted() {
    PassCoarselyUntil([&] { return steps.back().starts_with("all"); });
    stage.Pass(2.8, 0.1);
  }

  static LotController& Lots() { return *System<Scenes>().FindFirst<LotController>(); }
  static int CurrentLot() { return Lots().currentCollecting; }
  static StorageDisplay& Lot() { return *Lots().DisplayOf(CurrentLot()); }
  // Taps the prop from its top downwards, since others may stand before it.
  void TapProp(Ref<LotProp> prop) {
    const Rect bounds = prop->picture->ScreenBounds();
    for (float height = 0.8f; height > 0 && !prop->collected; height -= 0.1f) {
      const Vector2 point{bounds.Center().x, bounds.y + height * bounds.height};
      const auto hits = System<Scenes>().FindFirst<WorldView>()->Raycast(point);
      if (!hits.empty() && hits.front() == &*prop->card) stage.TapAt(point);
    }
    ASSERT_TRUE(prop->collected) << prop->GetObject().Name;
  }
  void Collect(const std::string& id, const std::string& state = "WORN", Vector3 at = {540, 1000}) {
    stage.GetService<SignalDispatcher>().Dispatch(OnCollectItemSignal{{id, state}, at});
  }
  static size_t CardCount() { return System<Scenes>().FindAll<ItemCollectUi>().size(); }
  std::string Verdict() { return stage.Has("Profit!") ? "profit" : stage.Has("Ouch, a loss") ? "loss" : ""; }

  Testing::MatchStage stage;
  Testing::ScriptedRoom& room = *stage.Script;
  TaskGroup listening;
  Texts steps, items;
};

TEST_F(CollectTest, TheLastWonLotComesFirstByTapsAndTheOtherBySkipping) {
  room.State().lots[1].nextBidValue = 468;
  stage.OpenScriptedMatch();
  for (int lot = 0; lot < 5; ++lot) room.SellLot(lot, lot == 1 || lot == 4 ? "me" : lot == 2 ? "" : "ada");
  room.SendRewards();

  PassUntilPanel();
  EXPECT_EQ(CurrentLot(), 4);
  EXPECT_TRUE(stage.Has("UNIT 5"));
  EXPECT_EQ(stage.TextOf("Owner/Name") + stage.TextOf("Owner/Paid") + stage.TextOf("Total"), "Me$40$ 0.00");
  TapProp(Lot().Boxes().front());
  stage.Pass(0.8, 0.1);
  while (!Lot().Items().empty() && !HasFailure()) TapProp(Lot().Items().front());
  stage.Pass(5, 0.1);
  EXPECT_EQ(steps, Texts{"start 4"}) << "a box is still closed";
  TapProp(Lot().Boxes().front());
  EXPECT_EQ(items.back(), "");
  PassUntilCounted();
  EXPECT_EQ(stage.TextOf("Total"), "$ 218.00");
  EXPECT_EQ(stage.TextOf("Receipt/Value/Amount") + stage.TextOf("Receipt/Paid/Amount"), "$ 218$ 40");
  EXPECT_EQ(stage.TextOf("Receipt/Junk/Amount"), "$ 2");
  EXPECT_EQ(Verdict(), "profit");
  const Ref<StorageDisplay> first = Lot();

  PassUntilPanel();
  EXPECT_EQ(CurrentLot(), 1);
  EXPECT_FALSE(first->collecting);
  EXPECT_TRUE(stage.Has("UNIT 2"));
  EXPECT_EQ(stage.TextOf("Total") + stage.TextOf("JunkTotal/Amount"), "$ 0.00$ 0");
  items.clear();
  stage.Tap("Skip");
  stage.Tap("Skip");
  PassUntilCounted();
  EXPECT_EQ(items, (Texts{"item1201", "item101", "item111", "item117", "item102"}));
  EXPECT_EQ(stage.TextOf("Total"), "$ 218.00");
  EXPECT_EQ(Verdict(), "loss");
  const auto& counter = stage.Get<ProfitCounter>("ProfitCounter");
  for (int slot = 0; slot < 3; ++slot) EXPECT_EQ(counter.NumberSlots[slot]->digit->Text(), std::string(1, "052"[slot]));
  EXPECT_TRUE(counter.minusSign->IsActive());

  PassCoarselyUntil([] { return IsOpen("ResultsScene"); });
  EXPECT_TRUE(KvApp::Audio().IsSoundPlaying("sfx_results_loss"));
  EXPECT_EQ(steps, (Texts{"start 4", "all 4", "start 1", "all 1"}));
  EXPECT_EQ(CurrentLot(), -1);
  EXPECT_FALSE(IsOpen("CollectUI"));
}

TEST_F(CollectTest, ALotIsOpenForFourSecondsAndItsProfitShowsForFive) {
  room.Lot() = {.nextBidValue = 0};  // no things, and a profit of 0
  WinTheOnlyLot();
  stage.Pass(2.3, 0.1);
  EXPECT_EQ(steps.back(), "start 0");
  stage.Pass(0.5, 0.1);
  EXPECT_EQ(steps.back(), "all 0");
  stage.Pass(4.2, 0.1);
  EXPECT_TRUE(stage.Has("Lot value"));
  EXPECT_EQ(Verdict(), "");
  stage.Pass(1, 0.1);
  EXPECT_TRUE(!IsOpen("CollectUI") && KvApp::Audio().IsSoundPlaying("sfx_results_profit"));
}

TEST_F(CollectTest, ACardShowsTheItemInItsConditionForThreeSeconds) {
  struct Case {
    const char *Id, *State, *Name, *Label, *Stars, *Price;
  };
  WinTheOnlyLot();
  int total = 0;
  for (const Case& item : {Case{"item101", "OLD", "Dented Toaster", "Common", "Old", "Commun"},
                           Case{"item111", "WORN", "Grandma's Secret Recipe Box", "Rare", "Worn", "Rare"},
                           Case{"item117", "NEW", "Self-Stirring Saucepan", "Epic", "New", "Epic"},
                           Case{"item1201", "NEW", "Stack of Empty Boxes", "Junk! Sold for scrap.", "New", "Junk"}}) {
    SCOPED_TRACE(item.Id);
    Collect(item.Id, item.State, {0, 500});
    stage.Pass(0.8, 0.1);
    const int price =
        stage.GetService<ItemPriceCalculator>().CalculateItemPrice(item.Id, *EnumValue<ItemQualityState>(item.State));
    const auto& card = stage.Get<ItemCollectUi>("ItemCard");
    EXPECT_EQ(stage.TextOf("ItemCard/Name"), item.Name);
    EXPECT_EQ(stage.TextOf("ItemCard/Value"), Format("$ {0}", price));
    EXPECT_TRUE(stage.Has(item.Label));
    EXPECT_NE(stage.Has("Junk!"), card.rarityBadge->IsActive());
    EXPECT_EQ(card.starsAnimator->State(), item.Stars);
    EXPECT_EQ(card.itemPriceAnimator->State(), item.Price);
    EXPECT_GE(card.face->ScreenBounds().x, 0) << "a card at the edge is moved into the screen";
    EXPECT_GT(card.face->ScreenBounds().y, stage.Find("Receipt")->ScreenBounds().Top());
    EXPECT_EQ(stage.TextOf("Total"), Format("$ {0}.00", total += price));
    stage.Pass(2, 0.1);
    EXPECT_EQ(CardCount(), 1);
    stage.Pass(0.5, 0.1);
    EXPECT_EQ(CardCount(), 0);
  }
  EXPECT_EQ(stage.TextOf("JunkTotal/Amount"), "$ 2") << "junk sells for its list price, whatever its condition";
}

TEST(ItemCard, HasRoomForEveryItemsNameInEveryLanguage) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  for (const ItemConfig& item : stage.GetService<ItemRepository>().GetAllConfigs())
    Instantiate(ItemCollectCard).Get<ItemCollectUi>()->ConfigItem({item, ItemQualityState::NEW, 2 * item.Price});
  stage.Pass(0.1, 0.1);  // the stage fails a text that is cut
}

TEST_F(CollectTest, EachKnownItemPutsABoxOnTheHandTruckInItsTurn) {
  WinTheOnlyLot();
  Texts boxes;
  stage.Get<Animator>("HandTruck").StateBegan.Listen(listening, [&](const std::string& state) {
    if (state.starts_with("box")) boxes.push_back(state);
  });
  Collect("unknown");
  Collect("", "");
  stage.Pass(0.5, 0.1);
  EXPECT_EQ(boxes, Texts{});
  Collect("item101", "worn");
  EXPECT_EQ(CardCount(), 0);
  stage.Pass(1, 0.1);
  EXPECT_EQ(stage.TextOf("Total"), "$ 0.00");

  for (int i = 0; i < 4; ++i) Collect("item101");
  stage.Pass(0.3);
  EXPECT_EQ(boxes, (Texts{"box01", "box02"}));
  stage.Pass(1);
  EXPECT_EQ(boxes, (Texts{"box01", "box02", "box03", "box04", "box04"}));
}

TEST_F(CollectTest, AnItemHangsInTheAirLongerTheMoreItIsWorth) {
  ItemInfo info;
  for (const auto [price, scale] :
       {std::pair{149, 1.5384616f}, {150, 1}, {499, 1}, {500, 0.5f}, {1499, 0.5f}, {1500, 0.33333334f}}) {
    info.price = price;
    EXPECT_FLOAT_EQ(info.GetCollectTimeScale(), scale) << price;
  }
  WinTheOnlyLot();
  const Ref<LotItem> toaster = Lot().Items().front();
  TapProp(toaster);
  EXPECT_FLOAT_EQ(toaster->animator->Speed, 1.5384616f);
  stage.Pass(1, 0.1);
  EXPECT_EQ(toaster->body->GetObject().Motion.Scale.x, 0);
}

TEST_F(CollectTest, FortyThingsAndUnknownOnesCanBeCollectedToTheEnd) {
  for (int i = 0; i < 32; ++i) room.Lot().items[Format("more{0}", i)] = {"item101", "WORN"};
  room.Lot().items["new"] = {"unheardOf", "WORN"};
  room.Lot().boxes["new"] = {"hatbox", "item101", "WORN"};
  stage.ExpectLog("Missing Config! unheardOf");
  stage.ExpectLog("Missing Box Config! hatbox");
  WinTheOnlyLot();
  stage.Tap("Skip");
  stage.Pass(3);
  int readable = 0;
  for (const auto& card : System<Scenes>().FindAll<ItemCollectUi>()) readable += card->GetObject().Scale.x > 0.8f;
  EXPECT_LE(readable, 5) << "the cards don't pile up";
  PassCoarselyUntil([] { return IsOpen("ResultsScene"); });
  EXPECT_EQ(items.size(), 39);
}

TEST_F(CollectTest, TheTutorialLeavesTheLowerEdgeToItsSpeakerAndWaitsForItsScript) {
  room.Lot().boxes = {};
  WinTheOnlyLot(Kind::Tutorial);
  for (const char* hidden : {"Skip", "Owner", "Collect/Banner", "JunkTotal", "HandTruck"})
    EXPECT_FALSE(stage.Find(hidden)) << hidden;
  while (!Lot().IsEmpty()) Lot().Items().front()->InvokeOnItemClicked();
  stage.Pass(6, 0.1);
  const auto isStep = [](const std::string& event) { return event.contains("FTUEAuct1_CollectItems"); };
  EXPECT_EQ(steps.back(), "start 0");
  EXPECT_EQ(std::ranges::count_if(stage.Events, isStep), 0);

  Match::GetInstance()->CanGotoResult = true;
  PassCoarselyUntil([] { return IsOpen("ResultsScene"); });
  EXPECT_EQ(std::ranges::count_if(stage.Events, isStep), 1);
}

TEST_F(CollectTest, AMatchThatEndedBeforeItsSceneOpenedIsStillCollected) {
  room.IsRejoined = true;
  room.State().lots.resize(2);
  room.Start();
  room.SellLot(0, "me");
  room.SellLot(1, "me");
  room.SendRewards();
  stage.OpenScriptedMatch(Kind::Online);
  for (int lot : {1, 0}) {
    PassUntilPanel();
    EXPECT_EQ(CurrentLot(), lot);
    TapProp(Lot().Items().front());
    stage.Tap("Skip");
  }
  PassCoarselyUntil([] { return IsOpen("ResultsScene"); });
}

TEST_F(CollectTest, TheRunningTotalEndsAtTheValueThatTheServerHasCounted) {
  stage.JoinMatch();
  IAuctionRoom& match = stage.Room();
  for (int step = 0; step < 2000 && match.GetAuctionStatus() != AuctionStatus::REWARDS; ++step) {
    const auto leader = match.GetLotOwner(0);
    if (match.GetCurrentLotIndex() == 0 && (!leader || leader->PlayerId != match.GetSessionId())) match.SendBid();
    stage.Pass(0.5, 0.5);
  }
  PassUntilPanel();
  stage.Tap("Skip");
  PassUntilCounted();
  EXPECT_EQ(stage.TextOf("Total"), Format("$ {0}.00", match.GetLotPrice(0)));
  PassCoarselyUntil([] { return IsOpen("ResultsScene"); });
  EXPECT_TRUE(std::ranges::any_of(stage.Events, [](const std::string& event) {
    return event.starts_with("match_finished") && event.contains("collect_skipped=1");
  }));
}

}  // namespace
}  // namespace Gavelon
