#include "game/core/currencies/CurrencyModel.h"

#include <gtest/gtest.h>

#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/core/items/IInventoryModel.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

constexpr GameCall<RewardResponse> ClaimVideo = {.Method = "POST", .Path = "/ads/rewarded"};

class CurrencyModelTest : public testing::Test, public Owner {
 protected:
  CurrencyModelTest() {
    balances.OnUpdateCache.Listen(*this, [this] { ++updates; });
  }
  std::shared_ptr<const CurrencyAmounts> Get() { return stage.Await(balances.Get()); }
  Task<> Show() { shown = (co_await balances.Get())->SoftCurrency; }
  int Requests() const { return stage.Http.Count("GET", "/me"); }

  Testing::GameStage stage;
  GameApiClient& api = stage.GetService<GameApiClient>();
  CurrencyModel& balances = stage.GetService<CurrencyModel>();
  SignalDispatcher& signals = stage.GetService<SignalDispatcher>();
  int updates = 0;
  int shown = 0;  // the coins on a screen that calls Show()
};

TEST_F(CurrencyModelTest, SendsOneRequestForAllWhoRead) {
  const auto first = balances.Get(), second = balances.Get();
  EXPECT_EQ(stage.Await(first), stage.Await(second));
  EXPECT_EQ(first.Result()->SoftCurrency, 2000);
  EXPECT_FALSE(first.Result()->Cities.empty());
  EXPECT_EQ(Requests(), 1);
  EXPECT_EQ(updates, 1);

  balances.InvalidateCache();
  EXPECT_NE(Get(), first.Result());
  Get();
  EXPECT_EQ(Requests(), 2);
}

TEST_F(CurrencyModelTest, FollowsTheResponsesOfTransactions) {
  const auto before = Get();
  const auto response = stage.Await(api.Transact("Video", ClaimVideo));
  const auto after = Get();
  EXPECT_GT(response->currencies.softCurrency, before->SoftCurrency);
  EXPECT_EQ(after->SoftCurrency, response->currencies.softCurrency);
  EXPECT_EQ(Requests(), 1);
  EXPECT_EQ(updates, 2);
  ASSERT_EQ(stage.Events.size(), 1u);
  EXPECT_TRUE(stage.Events[0].starts_with("kv_virtual_transaction credit_current=2000 credit_delta="));
  EXPECT_TRUE(stage.Events[0].ends_with(" transaction_source=Video"));
}

TEST_F(CurrencyModelTest, NamesTheSourceOfATransactionsOwnChanges) {
  Get();
  stage.Credit("trophies", 1);
  stage.Http.Latency = 0.5;
  const auto refresh = api.GetProfile();
  stage.Pass(0.1);
  const auto claim = api.Transact("Video", ClaimVideo);
  stage.Await(refresh);
  EXPECT_FALSE(claim.IsFinished());
  EXPECT_TRUE(stage.Events.empty()) << "A refresh that has nothing to do with it";
  stage.Await(claim);
  ASSERT_EQ(stage.Events.size(), 1u);
  EXPECT_TRUE(stage.Events[0].contains(" transaction_credit=softCurrency "));
  EXPECT_TRUE(stage.Events[0].ends_with(" transaction_source=Video"));

  stage.Services.Add({.Path = "/ads/rewarded", .Status = 422, .Body = "errors/42259"});
  const auto refusal = stage.Await(api.Transact("Video", ClaimVideo));
  EXPECT_TRUE(refusal.error().HasErrorCode(ServerError::NotEnoughCurrency));
  stage.Credit("trophies", 1);
  balances.InvalidateCache();
  Get();
  EXPECT_EQ(stage.Events.size(), 1u) << "A refused transaction leaves no reason behind";
}

TEST_F(CurrencyModelTest, ASlowResponseDoesNotTakeBackWhatWasWonMeanwhile) {
  stage.Services.Add({.Path = "/me", .Times = 1, .Delay = 2});
  const auto slow = balances.Get();
  const auto won = stage.Await(api.Transact("Video", ClaimVideo));
  EXPECT_FALSE(slow.IsFinished());
  EXPECT_EQ(stage.Await(slow)->SoftCurrency, won->currencies.softCurrency);
  EXPECT_EQ(Get()->SoftCurrency, won->currencies.softCurrency);
}

// The server may have processed two overlapping requests in either order.
TEST_F(CurrencyModelTest, OverlappingTransactionsEndAtTheServersBalance) {
  balances.OnUpdateCache.Listen(*this, [this] { Show(); });
  const int start = Get()->SoftCurrency;

  stage.Services.Add({.Path = "/ads/rewarded", .Delay = 1});
  api.Transact("Slow", ClaimVideo);
  stage.Pass(0.1);
  const int prize = (stage.Await(api.Transact("Fast", ClaimVideo))->currencies.softCurrency - start) / 2;
  stage.Pass(2);
  EXPECT_EQ(shown, start + 2 * prize) << "the first response arrived last";

  stage.Http.Latency = 0.5;
  api.Transact("ProcessedLast", ClaimVideo);
  stage.Pass(0.1);
  stage.Http.Latency = 0;
  stage.Services.Add({.Path = "/ads/rewarded", .Delay = 1});
  api.Transact("ProcessedFirst", ClaimVideo);
  stage.Pass(2);
  EXPECT_EQ(shown, start + 4 * prize) << "the responses arrived in order, but the requests did not";
}

TEST_F(CurrencyModelTest, ARefreshThatOvertakesATransactionDoesNotHideIt) {
  stage.Http.Latency = 0.5;
  const auto claim = api.Transact("Video", ClaimVideo);
  stage.Pass(0.1);
  stage.Http.Latency = 0;
  const int before = Get()->SoftCurrency, after = stage.Await(claim)->currencies.softCurrency;
  EXPECT_LT(before, after);
  EXPECT_EQ(Get()->SoftCurrency, after);
}

TEST_F(CurrencyModelTest, RefreshesThatOvertakeEachOtherCostNoFurtherRequest) {
  stage.Services.Add({.Path = "/me", .Delay = 1});
  const auto slow = balances.Get();
  stage.Pass(0.1);
  stage.Await(api.GetProfile());
  stage.Await(slow);
  EXPECT_EQ(Requests(), 2);
}

TEST_F(CurrencyModelTest, BalancesAndItemsAreStaleWhenATransactionMayHaveGoneThrough) {
  const struct {
    std::vector<std::string> attempts;
    bool isStale;
  } cases[] = {
      {{"drop times=4"}, true},        {{"status=504 times=4"}, true}, {{"malformed times=4"}, true},
      {{"status=200 times=4"}, true},  {{"status=422"}, false},        {{"drop", "status=422"}, true},
      {{"status=429 times=4"}, false},
  };
  stage.AllowLog("Error on request");
  for (const auto& [attempts, isStale] : cases) {
    SCOPED_TRACE(testing::PrintToString(attempts));
    for (const bool readsItems : {false, true}) {
      stage.Await(api.GetProfile());
      for (const std::string& trouble : attempts)
        stage.Services.Add(LocalServices::ParseTrouble("/ads/rewarded " + trouble));
      const GameCall<> claim = {
          .Method = "POST", .Path = "/ads/rewarded", .Attempts = static_cast<int>(attempts.size())};
      EXPECT_FALSE(stage.Await(api.Transact("Video", claim)));

      stage.Http.Requests.clear();
      readsItems ? void(stage.Await(stage.GetService<IInventoryModel>().GetInventoryItems())) : void(Get());
      EXPECT_EQ(Requests(), isStale ? 1 : 0) << (readsItems ? "items" : "balances");
    }
  }
}

TEST_F(CurrencyModelTest, SeesWhatAnOverloadedServerHasCarriedOutLate) {
  stage.AllowLog("Error on request");
  stage.Services.Add({.Path = "/ads/rewarded", .Times = 4, .Status = 503});
  EXPECT_FALSE(stage.Await(api.Transact("Video", ClaimVideo)));
  EXPECT_EQ(Get()->SoftCurrency, 2000);
  stage.Credit("softCurrency", 100);
  stage.Pass(61, 0.5);
  EXPECT_EQ(Get()->SoftCurrency, 2100);
}

TEST_F(CurrencyModelTest, AResponseWithoutBalancesNeitherUpdatesNorStartsALoop) {
  balances.OnUpdateCache.Listen(*this, [this] { balances.Get(); });
  stage.Services.Add({.Path = "/me", .Status = 200, .Body = "{}"});
  stage.ExpectLog("Could not parse storage json");
  EXPECT_EQ(Get(), nullptr);
  stage.Pass(5);
  EXPECT_EQ(Requests(), 1);
  EXPECT_EQ(updates, 0);
  EXPECT_EQ(Get()->SoftCurrency, 2000);
}

TEST_F(CurrencyModelTest, APurchaseWithoutAnAnswerFailsWhenTheBalancesAreMissing) {
  Get();
  stage.Services.Add({.Path = "/ads/rewarded", .Times = 4, .Drop = true});
  stage.Services.Add({.Path = "/me", .Status = 200, .Body = "{}"});
  stage.AllowLog("Request Failure!");
  stage.ExpectLog("Could not parse storage json");
  const GameCall<> purchase = {.Method = "POST", .Path = "/ads/rewarded"};
  EXPECT_FALSE(stage.Await(balances.Buy("", purchase, "{}", [](const auto&, const auto&) { return true; })));
}

TEST_F(CurrencyModelTest, APurchaseWithoutAnAnswerIsRepeatedUntilTheTopBarShowsItsGoods) {
  const GameCall<> purchase = {.Method = "POST", .Path = "/energySystem/purchase-energy"};
  const auto buy = [&] {
    const auto hasArrived = [](const auto& before, const auto& now) { return now.Energy > before.Energy; };
    return stage.Await(balances.Buy("", purchase, R"({"id":"energy01"})", hasArrived), 300).has_value();
  };
  const struct {
    bool isCarriedOut, isShown;
    int packs;
  } cases[] = {{false, true, 1}, {true, false, 1}, {true, true, 2}};
  stage.AllowLog("Error on request");
  for (const auto& [isCarriedOut, isShown, packs] : cases) {
    SCOPED_TRACE(testing::Message() << "is carried out: " << isCarriedOut << ", is shown: " << isShown);
    stage.ChangePlayer([](auto& player) { player.currencies.hardCurrency = 100; });
    balances.InvalidateCache();
    stage.Await(balances.DispatchBalances());
    stage.Http.Requests.clear();
    if (isCarriedOut) stage.Services.Add({.Path = "/purchase-energy", .Drop = true});
    stage.Services.Add({.Path = "/purchase-energy", .Times = LocalServices::Trouble::Always, .Status = 503});
    stage.Services.Add({.Path = "/me", .Times = 5, .Status = 503});
    EXPECT_FALSE(buy());
    const HttpRequest first = stage.Http.Requests.front();
    stage.Services.ClearTrouble();
    Get();
    if (isShown) stage.Await(balances.DispatchBalances());
    EXPECT_TRUE(buy());
    stage.Services.Handle(first);  // an overloaded server may do so late
    EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, 100 - 10 * packs);
  }
}

TEST_F(CurrencyModelTest, APurchaseThatMaintenanceInterruptsIsNotRepeatedAfterIt) {
  const GameCall<> purchase = {.Method = "POST", .Path = "/energySystem/purchase-energy", .Attempts = 3};
  const auto buy = [&] {
    return balances.Buy("", purchase, R"({"id":"energy01"})", [](const auto&, const auto&) { return true; });
  };
  stage.AllowLog("The connection was dropped");
  const int gems = Get()->HardCurrency;
  stage.Services.Add({.Path = "/purchase-energy", .Drop = true});
  stage.Services.Add(LocalServices::ParseTrouble("/purchase-energy maintenance times=1"));
  EXPECT_THROW(stage.Await(buy()), ServerMaintenanceException);
  EXPECT_TRUE(stage.Await(buy()));
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, gems - 2 * 10);
}

TEST_F(CurrencyModelTest, KeepsWhatItKnewWhenTheServerIsAway) {
  int failures = 0;
  balances.OnRequestFailure.Listen(*this, [&] { ++failures; });
  const auto known = Get();
  balances.InvalidateCache();
  stage.Services.Add({.Path = "/me", .Status = 404});
  EXPECT_EQ(Get(), known);
  EXPECT_EQ(failures, 1);
}

TEST_F(CurrencyModelTest, FollowsTheTutorialWhileItPlays) {
  int switches = 0;
  signals.AddListener<OnCurrencyModelDaoSignal>(*this, [&] { ++switches; });
  balances.SwitchToOfflineDao();
  EXPECT_EQ(Get()->SoftCurrency, 0);
  signals.Dispatch(
      OnCurrencyOfflineSetValuesSignal{{{"softCurrency", 300}, {"energy", 5}, {"energy", 7}, {"gold", 1}}});
  signals.Dispatch(OnCurrencyOfflineChangeValueSignal{{"softCurrency", -50}});
  EXPECT_EQ(Get()->SoftCurrency, 250);
  EXPECT_EQ(Get()->Energy, 7);
  EXPECT_EQ(Get()->Cities, std::vector<std::string>{"City01"});
  EXPECT_THROW(balances.Put(SerializedCurrencies()), std::logic_error);
  EXPECT_EQ(Requests(), 0);

  balances.SwitchToOnlineDao();
  EXPECT_EQ(Get()->SoftCurrency, 2000);
  EXPECT_EQ(switches, 2);
}

TEST(CurrencyAmounts, ListsTheChanges) {
  const CurrencyAmounts before(SerializedCurrencies{.trophies = 3, .softCurrency = 100});
  const CurrencyAmounts after(SerializedCurrencies{.trophies = 3, .softCurrency = 80, .energy = 1});
  std::string changes;
  for (const BalanceChange& change : after.GetDelta(before))
    changes += Format("{0} {1} {2}\n", change.key, change.current, change.delta);
  EXPECT_EQ(
      changes,
      "softCurrency 80 -20\nhardCurrency 0 0\ntrophies 3 0\nrank 0 0\nstorageSlots 0 0\nstorageSlotsTemporary 0 0\n"
      "haulSlotsTemporary 0 0\ncalculatorPower 0 0\nstopPower 0 0\nenergy 1 1\n");
}

TEST(CurrencyAmounts, ShowsInTheLog) {
  EXPECT_EQ(ToString({.trophies = 1, .softCurrency = 2, .cities = {"a", "b"}, .calculatorPower = 4, .stopPower = 5}),
            "trophies=1 softCurrency=2 hardCurrency=0 storageSlots=0 rank=0 storageSlotsTemporary=0 "
            "haulSlotsTemporary=0 calculatorPower4stopPower=5 energy=0 cities=a,b,");
}

TEST(DailyVideo, ItsGemsReachTheCachedBalances) {
  Testing::GameStage stage;
  auto& balances = stage.GetService<CurrencyModel>();
  const int before = stage.Await(balances.Get())->HardCurrency;
  stage.Await(stage.GetService<GameApiClient>().ClaimVideoDailyAdReward());
  EXPECT_GT(stage.Await(balances.Get())->HardCurrency, before);
}

}  // namespace
}  // namespace Gavelon
