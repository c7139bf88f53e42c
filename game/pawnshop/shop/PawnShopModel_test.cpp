#include "game/pawnshop/shop/PawnShopModel.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "engine/core/Clock.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "game/ads/IAdsService.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/profile/ProfileSignals.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/progression/milestones/MilestoneSignals.h"
#include "testing/GameStage.h"
#include "vendors/ads/ScriptedAdNetwork.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;

class PawnShopModelTest : public testing::Test {
 protected:
  PawnShopModelTest() {
    stage.ChangePlayer([](auto& player) {
      player.storage = {{.itemId = "item101", .quantity = 20, .state = "WORN"},
                        {.itemId = "item102", .quantity = 20, .state = "NEW"}};
    });
    stage.LoadConfiguration();
    stage.Await(Shop().Init());
  }

  PawnShopModel& Shop() { return stage.GetService<PawnShopModel>(); }

  static ItemSellingStatus Stack(const char* item, int quantity, int slot) {
    return {.Id = item,
            .Quantity = quantity,
            .SlotIndex = slot,
            .State = std::string_view(item) == "item102" ? ItemQualityState::NEW : ItemQualityState::WORN};
  }
  std::string Pawn(const char* item, int quantity, int slot) {
    const Subscription listening = Shop().OnItemsSuccessfullySold.Listen([this](const auto& stacks) { sold = stacks; });
    stage.Await(Shop().PawnItems({Stack(item, quantity, slot)}));
    return sold.at(0).TimerStatus->TimerId;
  }
  std::vector<int> Shelves() {
    std::vector<int> shelves;
    for (const SellTimerStatus& timer : stage.Await(Shop().GetCurrentSellTimers())) shelves.push_back(timer.SlotIndex);
    return shelves;
  }
  std::vector<PawnShopTimersDAO> Rows() { return stage.GetService<SQLDatabase>().GetTable<PawnShopTimersDAO>(); }
  // Puts a stack on sale, and waits until its customer is at the counter.
  std::string BringCustomer(int quantity = 1) {
    const std::string id = Pawn("item101", quantity, 0);
    stage.Pass(20 * quantity + 1, 0.5);
    return id;
  }
  double Now() const { return System<Clock>().RealTime(); }

  Testing::GameStage stage;
  std::vector<ItemSellingStatus> sold;
};

TEST_F(PawnShopModelTest, StacksKeepTheirShelvesAcrossARestart) {
  int updates = 0;
  const Subscription counting =
      stage.GetService<SignalDispatcher>().AddListener<OnUpdatePawnShopSignal>([&] { ++updates; });
  const Subscription listening = Shop().OnItemsSuccessfullySold.Listen([this](const auto& stacks) { sold = stacks; });
  stage.Await(Shop().PawnItems({Stack("item101", 2, 2), Stack("item102", 1, 5), Stack("item101", 3, 4)}));
  EXPECT_EQ(sold.size(), 3);
  EXPECT_EQ(updates, 1);
  EXPECT_EQ(std::ranges::count_if(stage.Events, [](auto& event) { return event.starts_with("pawn_item_placed"); }), 3);
  EXPECT_EQ(Shelves(), (std::vector{2, 5, 4}));
  stage.Restart();
  stage.Await(Shop().Init());
  EXPECT_EQ(Shelves(), (std::vector{2, 5, 4}));
}

TEST_F(PawnShopModelTest, EveryStackHasAShelfOfItsOwn) {
  auto& database = stage.GetService<SQLDatabase>();
  std::vector<std::string> ids;
  for (const int slot : {0, 1, 2, 3}) ids.push_back(Pawn("item101", 1, slot));
  // The second and the third claim one shelf, and nothing is known of the others: another device has sold them.
  for (const std::string& id : ids) database.DeleteData(PawnShopTimersDAO{.TimerId = id});
  database.InsertData(PawnShopTimersDAO{.TimerId = ids[1], .SlotIndex = 1004, .RenewHCSpent = 8});
  database.InsertData(PawnShopTimersDAO{.TimerId = ids[2], .SlotIndex = 4, .RenewHCSpent = 9});
  stage.Kill();
  stage.Await(Shop().Init());
  EXPECT_EQ(Shelves(), (std::vector{2, 1004, 1, 0}));
  EXPECT_EQ(Shop().GetTimerById(ids[2])->RenewHCSpent, 9);
  EXPECT_EQ(Rows().size(), 4);
}

TEST_F(PawnShopModelTest, AKillBetweenPawningAndItsResponseLosesNoStack) {
  stage.Services.Add({.Path = "/pawn/multiple-v2", .Delay = 5});
  Shop().PawnItems({Stack("item101", 1, 3), Stack("item101", 2, 3)});
  stage.Pass(1);
  stage.Kill();
  stage.Await(Shop().Init());
  EXPECT_EQ(Shelves(), (std::vector{1, 0}));
}

TEST_F(PawnShopModelTest, LeavesOutATimerThatItCannotRead) {
  stage.ExpectLog("Left out the sell timer \"broken\"");
  stage.ExpectLog("Failed to parse item state! SHINY");
  stage.Services.Add({.Path = "/pawn", .Status = 200, .Body = R"([
      {"id": "broken", "item": "item101", "expiration": "2026-01-01T00:00:00Z", "quantity": "some", "state": "OLD"},
      {"id": "good", "item": "item101", "expiration": "2026-01-01T00:00:00Z", "quantity": "2", "state": "SHINY"}])"});
  stage.Await(Shop().Init());
  const auto timers = stage.Await(Shop().GetCurrentSellTimers());
  ASSERT_EQ(timers.size(), 1);
  EXPECT_EQ(timers.front().Quantity, 2);
  EXPECT_EQ(timers.front().ItemState, ItemQualityState::WORN);
}

TEST_F(PawnShopModelTest, AnotherPlayerDoesNotGetTheStockOfThePreviousOne) {
  Pawn("item101", 1, 0);
  stage.Services.Add({.Path = "/me", .Delay = 1});
  stage.GetService<CurrencyModel>().InvalidateCache();
  const auto timers = Shop().GetCurrentSellTimers();
  stage.Pass(0.5);  // the list is here, and the number of shelves is not
  stage.GetService<SignalDispatcher>().Dispatch<GameUserChangedSignal>();
  EXPECT_TRUE(stage.Await(timers).empty());
  const int downloads = stage.Http.Count("GET", "/pawn");
  EXPECT_EQ(Shelves(), std::vector{0});
  EXPECT_EQ(stage.Http.Count("GET", "/pawn"), downloads + 1);
}

TEST_F(PawnShopModelTest, ASaleWhoseResponseIsLostPaysOnceAndTheNextRequestWaits) {
  const std::string id = BringCustomer(2);
  const int offer = stage.Await(Shop().GetCurrentSellTimers()).front().OfferValue;
  const int coins = stage.StoredPlayer().currencies.softCurrency;
  stage.Services.Add({.Path = "/claim", .Drop = true});
  stage.ExpectLog("Error on request");
  const int profiles = stage.Http.Count("GET", "/me");
  const auto sale = Shop().ClaimSellV2(id);
  const auto reload = Shop().GetPawnShop();
  stage.PassUntil([&] { return stage.Http.Count("POST", "/claim") == 2; });
  const double sold = Now();
  EXPECT_EQ(stage.Await(sale)->rankProgression.trophiesEarned, 2);
  EXPECT_GE(Now() - sold, 1);
  EXPECT_EQ(stage.Http.Count("GET", "/pawnshop"), 0);
  EXPECT_TRUE(stage.Await(reload).pawnshop.itemStatusesQueue.empty());
  EXPECT_EQ(stage.StoredPlayer().currencies.softCurrency, coins + offer);
  EXPECT_EQ(stage.Await(stage.GetService<CurrencyModel>().Get())->SoftCurrency, coins + offer);
  EXPECT_EQ(stage.Http.Count("GET", "/me"), profiles) << "the balances came with the sale";
  EXPECT_TRUE(Rows().empty());
}

TEST_F(PawnShopModelTest, AListRequestedBeforeASaleDoesNotBringTheStackBack) {
  const std::string id = BringCustomer();
  stage.Services.Add({.Path = "/pawn", .Delay = 3});
  const auto list = Shop().GetCurrentSellTimers();
  stage.Await(Shop().ClaimSellV2(id));
  EXPECT_TRUE(stage.Await(list).empty());
}

TEST_F(PawnShopModelTest, ASaleAnnouncesTheRankThatItHasEarned) {
  const std::string id = BringCustomer();
  const auto milestones = stage.Await(stage.GetService<CurrencyModel>().Get());
  stage.ChangePlayer([](auto& player) { player.currencies.trophies += 29; });
  int rank = 0;
  const Subscription listening = stage.GetService<SignalDispatcher>().AddListener<MilestoneProgressionNewRankSignal>(
      [&](const auto& news) { rank = news.newRank; });
  EXPECT_EQ(stage.Await(Shop().ClaimSellV2(id))->rankProgression.ranksEarned, 1);
  EXPECT_EQ(rank, milestones->Rank + 1);
}

TEST_F(PawnShopModelTest, AFailureIsReportedOnceAndLeavesTheShopOpen) {
  const std::string id = BringCustomer();
  int failures = 0;
  const Subscription listening = Shop().OnRequestFailure.Listen([&] { ++failures; });
  stage.Services.Add({.Path = "/claim", .Times = 1, .Status = 409});
  EXPECT_FALSE(stage.Await(Shop().ClaimSellV2(id)));
  EXPECT_EQ(failures, 1);
  stage.Services.Add(
      {.Path = "/claim", .Times = 1, .Status = 200, .Body = R"({"currencies": {}, "rankProgression": 7})"});
  EXPECT_FALSE(stage.Await(Shop().ClaimSellV2(id))) << "an unreadable response";
  EXPECT_EQ(failures, 2);
  const double failed = Now();
  stage.Services.Add({.Path = "/pawnshop", .Times = 1, .Status = 404});
  EXPECT_THROW(stage.Await(Shop().GetPawnShop()), RequestFailureException);
  EXPECT_EQ(failures, 3);
  EXPECT_LT(Now() - failed, 0.5) << "the lock is free at once";
  EXPECT_EQ(stage.Await(Shop().GetPawnShop()).pawnshop.itemStatusesQueue, Texts{id});

  stage.ExpectLog("409");  // of the spin
  for (const char* path : {"/refusePawnOffer", "/renewOffer", "/multiple-v2", "/pawn"})
    stage.Services.Add({.Path = path, .Status = 409});
  EXPECT_FALSE(stage.Await(Shop().RefuseOffer(id)));
  EXPECT_FALSE(stage.Await(Shop().RenewOfferV2(id)));
  EXPECT_EQ(failures, 5);
  stage.Await(Shop().PawnItems({Stack("item101", 1, 1)}));
  EXPECT_EQ(failures, 6);
  EXPECT_TRUE(stage.Await(Shop().GetCurrentSellTimers()).empty()) << "the server may have put the stack on sale";
  EXPECT_EQ(failures, 7);
}

TEST_F(PawnShopModelTest, RetriesFourTimesAndTellsTheScreens) {
  stage.Pass(0.1);  // the notifications have asked for the league
  Texts signals;
  auto& dispatcher = stage.GetService<SignalDispatcher>();
  const Subscription trying = dispatcher.AddListener<TryingToReconnectSignal>([&] { signals.push_back("trying"); });
  const Subscription finished = dispatcher.AddListener<ReconnectionFinishedSignal>(
      [&](const auto& end) { signals.push_back(end.status ? "back" : "gone"); });
  stage.AllowLog("Error on request");
  stage.Services.Add({.Path = "/pawnshop", .Times = 4, .Status = 503});
  const double start = Now();
  stage.Await(Shop().GetPawnShop());
  EXPECT_GE(Now() - start, 7.5);
  EXPECT_EQ(signals, (Texts{"trying", "back"}));
}

TEST_F(PawnShopModelTest, NotesWhatTheHagglingHasCost) {
  const std::string id = BringCustomer();
  stage.ChangePlayer([](auto& player) { player.currencies.energy = player.currencies.hardCurrency = 9; });
  for (const int spins : {1, 2}) {
    const auto timer = stage.Await(Shop().RenewOfferV2(id));
    EXPECT_EQ(timer->NextOfferCount, spins);
    EXPECT_EQ(timer->SlotIndex, 0);
  }
  EXPECT_TRUE(stage.Events.back().contains("negotiation_result=Overtax")) << stage.Events.back();
  const PawnShopStatus status = *stage.Await(Shop().RefuseOffer(id));
  EXPECT_TRUE(status.itemStatusesQueue.empty());
  EXPECT_TRUE(status.queueExpiration);
  const PawnShopTimersDAO row = Rows().front();
  EXPECT_EQ(row.RenewEnergySpent, 5);
  EXPECT_EQ(row.RenewHCSpent, 4);
  EXPECT_EQ(row.OffersRefused, 3);
}

TEST_F(PawnShopModelTest, ASpinWithoutAnAnswerIsRepeatedUnlessTheShopShowsItsOffer) {
  const std::string id = BringCustomer();
  stage.ChangePlayer([](auto& player) { player.currencies.energy = player.currencies.hardCurrency = 9; });
  stage.AllowLog("Error on request");
  stage.AllowLog("[PawnShopModel] StatusCode=0");
  for (const bool canRead : {false, true}) {
    const int spins = stage.StoredPlayer().pawned[0].spins;
    stage.Services.Add({.Path = "/renewOffer", .Times = 3, .Drop = true});
    if (!canRead) stage.Services.Add({.Path = "/pawn", .Times = 5, .Status = 503});
    EXPECT_EQ(stage.Await(Shop().RenewOfferV2(id), 200).has_value(), canRead);
    EXPECT_TRUE(stage.Await(Shop().RenewOfferV2(id), 200));
    EXPECT_EQ(stage.StoredPlayer().pawned[0].spins, spins + 1 + canRead);
  }
}

TEST_F(PawnShopModelTest, RentsShelvesForAVideoThatWasWatched) {
  for (const bool isWatched : {false, true}) {
    Vendors::ScriptedAdNetwork::Current().Script = {.RewardAt = isWatched ? std::optional(0.1) : std::nullopt};
    stage.GetService<IAdsService>().RequestRewardedVideoAd();
    stage.PassUntil([&] { return stage.GetService<IAdsService>().CanShowVideoAd(); });
    const auto ad = Shop().ShowRentSlotsAd();
    EXPECT_EQ(stage.Await(ad), isWatched);
    EXPECT_EQ(stage.Await(Shop().GetUnlockedTemporarySlotsAmount()), isWatched ? 4 : 0);
  }
}

TEST_F(PawnShopModelTest, ARentalWhoseResponsesAreLostHasWorked) {
  stage.AllowLog("[PawnShopModel] StatusCode=");
  stage.AllowLog("Error on request");
  stage.Services.Add({.Path = "/pawn/actions/rent-slot", .Times = 5, .Drop = true});
  EXPECT_TRUE(stage.Await(Shop().RentTemporarySlots()));
  stage.Services.Add({.Path = "/pawn/actions/rent-slot", .Times = 5, .Status = 500});
  EXPECT_FALSE(stage.Await(Shop().RentTemporarySlots()));
}

TEST_F(PawnShopModelTest, ARentalIsKeptOnTheDeviceBeforeAnyRequest) {
  stage.GetService<CurrencyModel>().InvalidateCache();
  const auto rental = Shop().RentTemporarySlots();
  EXPECT_TRUE(EarnedClaims::Find("/pawn/actions/rent-slot"));
  EXPECT_TRUE(stage.Await(rental));
}

TEST_F(PawnShopModelTest, OlderCallsFollowTheServerToo) {
  const std::string first = BringCustomer(), second = BringCustomer();
  stage.Await(Shop().PawnItem(Stack("item101", 5, 2)));
  stage.Await(Shop().HurryTimers());
  EXPECT_TRUE(stage.Await(Shop().HasFinishedTimers()));
  EXPECT_TRUE(stage.Await(Shop().CanSellItems()));
  stage.Await(Shop().ClaimSell(first));
  EXPECT_EQ(stage.Await(Shop().ClaimAllItems()).size(), 2);
  EXPECT_EQ(Shelves(), std::vector<int>());
}

}  // namespace
}  // namespace Gavelon
