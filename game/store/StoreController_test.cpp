#include "game/store/StoreController.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <set>

#include "engine/data/Files.h"
#include "engine/ui/Button.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/shop/KvShop.h"
#include "framework/services/shop/ShopManager.h"
#include "game/ads/IAdsService.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/config/GameConfig.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/core/router/RouterService.h"
#include "game/database.h"
#include "game/progression/gacha/GachaController.h"
#include "testing/MatchStage.h"
#include "vendors/ads/ScriptedAdNetwork.h"
#include "vendors/billing/ScriptedBilling.h"

namespace Gavelon {
namespace {

using LocalServices::Trouble;
using Testing::StartAt;
using Vendors::ScriptedBilling;
using Texts = std::vector<std::string>;
using enum PurchaseCompleteResult;
using Outcome = ScriptedBilling::Outcome;

constexpr char PleaseWait[] = "Your purchase is being processed";

// A player with 100 coins and 10 gems.
template <StartAt Start>
class StoreFixture : public testing::Test {
 protected:
  StoreFixture() {
    Play();
    stage.ChangePlayer([](auto& player) {
      player.currencies.softCurrency = 100;
      player.currencies.hardCurrency = 10;
    });
    Balances().InvalidateCache();
  }

  // From the game's first frame to where a purchase can be made.
  void Play() {
    Start == StartAt::FirstFrame ? stage.PlayToLobby() : stage.LoadConfiguration();
    stage.PassUntil([] { return KvShop::Shop().IsInitialized(); });
    listening = stage.GetService<SignalDispatcher>().AddListener<StorePurchaseResultSignal>([this](const auto& signal) {
      results.push_back(Format("{0} {1}{2}", signal.Product, EnumName(signal.Result), signal.IsLate ? " late" : ""));
    });
  }

  static StoreController& Store() { return GameServices::GetService<StoreController>(); }
  static CurrencyModel& Balances() { return GameServices::GetService<CurrencyModel>(); }
  static ScriptedBilling& AppStore() { return ScriptedBilling::Current(); }
  static StoreItemConfig& Record(const char* id) {
    return const_cast<StoreItemConfig&>(*GameServices::GetService<StoreRepository>().GetConfig(id));
  }

  PurchaseCompleteResult Buy(const char* id) { return stage.Await(Store().Buy(id)); }
  void OpenPaySheet() {
    stage.PassUntilShown("No money is taken");
    stage.Pass(0.4);
  }
  int Gems() { return stage.StoredPlayer().currencies.hardCurrency; }
  int Requests() const { return stage.Http.Count("POST", "/purchases"); }
  static std::size_t Rows() { return GameServices::GetService<SQLDatabase>().GetTable<PendingDelivery>().size(); }
  bool IsWaiting() {
    stage.Pass(0.3);
    return System<Scenes>().IsLoaded("PopupWait");
  }
  void ExpectThreeFailedAttempts() {
    for (const char* line : {"retrying", "retrying", "[StoreModel] StatusCode="}) stage.ExpectLog(line);
  }

  Testing::GameStage stage{Start};
  Texts results;
  Subscription listening;
};

using StoreTest = StoreFixture<StartAt::SignedIn>;
using StoreJourney = StoreFixture<StartAt::FirstFrame>;

TEST_F(StoreTest, EveryOfferForMoneyHasAConsumableAtItsPriceAndEveryOfferCanBeDelivered) {
  std::size_t products = 0;
  for (const StoreItemConfig* offer : stage.GetService<StoreRepository>().GetAllConfigs()) {
    SCOPED_TRACE(offer->Id);
    if (offer->PriceType == "iap") {
      ++products;
      const KvProduct* product = KvShop::Shop().GetProduct(offer->Id);
      ASSERT_TRUE(product);
      EXPECT_EQ(product->Type, Vendors::StoreProductType::Consumable);
      EXPECT_EQ(product->IAPPrice(), Format("${0:F2}", offer->Price / 100.0));
    }
    const bool isOnSale = offer->Active || offer->PriceType == "iap";  // a payment may come weeks later
    if (offer->PriceType == "ads" || offer->Rewards.empty() || !isOnSale) continue;
    stage.ChangePlayer(
        [](auto& player) { player.currencies = {.softCurrency = 9'999'999, .hardCurrency = 9999, .rank = 30}; });
    Balances().InvalidateCache();
    AppStore().NextOutcome = Outcome::Pay;
    EXPECT_EQ(Buy(offer->Id.c_str()), Success);
  }
  EXPECT_EQ(KvShop::Shop().Products().size(), products);
}

TEST_F(StoreTest, ListsCopiesWithTheAppStoresPrices) {
  Record("gems2").PriceType = "IAP";
  const auto find = [&](const char* id) {
    const auto offers = stage.Await(Store().GetStoreItemConfigs());
    const auto found = std::ranges::find(offers, id, &StoreItemConfig::Id);
    return found == offers.end() ? std::nullopt : std::optional(*found);
  };
  EXPECT_EQ(find("gems1")->IapPrice, "$0.99");
  EXPECT_EQ(find("gems2")->IapPrice, "");
  EXPECT_EQ(Record("gems1").IapPrice, "");

  bool isNotified = false;
  const auto views =
      stage.GetService<SignalDispatcher>().AddListener<OnProductOfferViewSignal>([&] { isNotified = true; });
  EXPECT_TRUE(find("daily-coins")->IsNewProduct);
  Store().RegisterProductOfferView("daily-coins", find("daily-coins")->EndDate);
  EXPECT_FALSE(find("daily-coins")->IsNewProduct);
  EXPECT_TRUE(isNotified);

  stage.ChangePlayer([](auto& player) { player.currencies.rank = 2; });
  Balances().InvalidateCache();
  EXPECT_TRUE(find("bundle-starter"));
  System<Clock>().Sleep(TimeSpan::FromHours(72.1));
  const DateTime later = System<Clock>().UtcNow();
  stage.Kill();
  System<Clock>().SetUtcNow(later);
  Play();
  EXPECT_FALSE(find("bundle-starter"));
}

TEST_F(StoreTest, GemsBuyCoins) {
  Texts shown;
  auto& dispatcher = stage.GetService<SignalDispatcher>();
  const auto coins = dispatcher.AddListener<OnUpdateSoftCurrency>(
      [&](auto& now) { shown.push_back(Format("{0} coins", now.currency)); });
  const auto gems = dispatcher.AddListener<OnUpdateHardCurrency>(
      [&](auto& now) { shown.push_back(Format("{0} gems", now.currency)); });
  const_cast<BuildConfig&>(BuildConfig::Get()).store = StoreName::Amazon;
  Record("coins1").PriceType = "HARDcurrency";

  EXPECT_EQ(Buy("coins1"), Success);
  EXPECT_EQ(shown, (Texts{"1100 coins", "0 gems"}));
  EXPECT_EQ(stage.Http.Requests.back().Body, R"({"store":"unknown","storeItemId":"coins1"})");
  EXPECT_TRUE(stage.Events.back().ends_with("transaction_source=Store"));

  stage.Credit("hardCurrency", 9);
  Balances().InvalidateCache();
  EXPECT_EQ(Buy("coins1"), NotEnoughCurrency);
  EXPECT_EQ(Buy("daily-char5"), NotEnoughCurrency);
  EXPECT_EQ(Requests(), 1);
  EXPECT_EQ(results, (Texts{"coins1 Success", "coins1 NotEnoughCurrency", "daily-char5 NotEnoughCurrency"}));
}

TEST_F(StoreTest, EveryWayOutReportsOnceAndClosesThePopup) {
  const struct {
    const char* Trouble;
    Texts Logs;
    PurchaseCompleteResult Result;
    int Requests;
  } cases[] = {
      {"status=500 times=3", {"retrying", "retrying", "[StoreModel] StatusCode=500"}, Error, 3},
      {"status=422 body=errors/42259", {"[StoreModel] StatusCode=422"}, NotEnoughCurrency, 1},
      {R"(status=200 body={"rewards": 5, "currencies": {"hardCurrency": 10}})", {"should be a list"}, Error, 1},
      {R"(status=200 body={"currencies": {"hardCurrency": 10}})", {"PurchaseStoreItemResult is null."}, Error, 1},
      {"update times=1", {}, Error, 1},
      {"maintenance times=1", {}, Error, 1},
  };
  Record("coins1").PurchaseDailyTimes = 1;
  for (const auto& [trouble, logs, result, requests] : cases) {
    SCOPED_TRACE(trouble);
    stage.Http.Requests.clear();
    results.clear();
    stage.Services.Add(LocalServices::ParseTrouble(std::string("/purchases ") + trouble));
    for (const std::string& log : logs) stage.ExpectLog(log);
    EXPECT_EQ(Buy("coins1"), result);
    EXPECT_EQ(results.size(), 1u);
    EXPECT_EQ(Requests(), requests);
    EXPECT_FALSE(IsWaiting());
    EXPECT_EQ(stage.Await(Balances().Get())->HardCurrency, 10);
    EXPECT_TRUE(Store().CanBuy("coins1"));
    stage.Services.ClearTrouble();
  }
}

TEST_F(StoreTest, RefusesWhatCannotBeBoughtBeforeAnyPayment) {
  stage.ExpectLog("Could not purchase productId=nothing. Config not found.");
  EXPECT_EQ(Buy("nothing"), Error);
  EXPECT_FALSE(Store().CanBuy("nothing"));
  stage.ExpectLog("The direct sale pays through BuyRawIpa.");
  EXPECT_EQ(Buy("pawnshop-sell-items"), Error);
  stage.ExpectLog("Trying to purchase productId=coins1 with IAP but is priceType=hardCurrency.");
  EXPECT_EQ(stage.Await(Store().BuyRawIpa("coins1")).Result, Error);
  Record("coins2").PriceType = "iap";
  stage.ExpectLog("The shop has no such product.");
  EXPECT_EQ(Buy("coins2"), IapError);
  EXPECT_FALSE(IsWaiting());
  EXPECT_EQ(Requests(), 0);
}

TEST_F(StoreTest, CopesWithoutBalances) {
  stage.Services.Add({.Path = "/me", .Times = Trouble::Always, .Status = 404});
  stage.ExpectLog("The player's balances are unknown");
  EXPECT_EQ(Buy("coins1"), Error);
  const auto offers = stage.Await(Store().GetStoreItemConfigs());
  EXPECT_FALSE(offers.empty());
  EXPECT_TRUE(std::ranges::none_of(offers, [](auto& offer) { return offer.ConditionActivate.has_value(); }));
  EXPECT_EQ(Requests(), 0);

  stage.Services.ClearTrouble();
  stage.Services.Add({.Path = "/purchases", .Status = 200, .Body = R"({"rewards": [{"amount": "1000"}]})"});
  const auto gems = stage.GetService<SignalDispatcher>().AddListener<OnUpdateHardCurrency>([] { ADD_FAILURE(); });
  stage.ExpectLog("Could not parse storage json");
  EXPECT_EQ(Buy("coins1"), Success);
  stage.Pass(0.2);
}

TEST_F(StoreTest, ACharacterOrItsTokensRefreshTheRoster) {
  const auto rosterRequests = [&] {
    stage.Http.Requests.clear();
    stage.Await(stage.GetService<CharacterModel>().GetCharacters());
    return stage.Http.Requests.size();
  };
  rosterRequests();
  EXPECT_EQ(Buy("coins1"), Success);
  EXPECT_EQ(rosterRequests(), 0u);
  EXPECT_EQ(Buy("daily-char2"), Success);
  EXPECT_EQ(rosterRequests(), 1u);
}

TEST_F(StoreTest, ABoughtChestCanBeOpenedAtOnce) {
  auto& chests = stage.GetService<GachaController>();
  stage.ChangePlayer([](auto& player) { player.currencies = {.hardCurrency = 90, .rank = 10}; });
  EXPECT_EQ(stage.Await(chests.GetGachaTypeAmount("store")), 0);
  EXPECT_EQ(Buy("estate-box"), Success);
  EXPECT_EQ(stage.Await(chests.GetGachaTypeAmount("store")), 1);
}

TEST_F(StoreTest, AWatchedVideoPaysThreeTimesADay) {
  auto& network = Vendors::ScriptedAdNetwork::Current();
  const auto watch = [&](Vendors::AdScript script) {
    network.Script = script;
    stage.PassUntil([&] { return stage.GetService<IAdsService>().CanShowVideoAd(); });
    return Buy("daily-coins");
  };
  EXPECT_EQ(Buy("daily-coins"), AdNotAvailable);  // which requests one
  EXPECT_EQ(watch({}), AdIncompleteView);
  EXPECT_EQ(Requests(), 0);

  for (int video = 0; video < 3; ++video) {
    EXPECT_TRUE(Store().CanBuy("daily-coins"));
    EXPECT_EQ(watch({.RewardAt = 0.1}), Success);
  }
  EXPECT_EQ(stage.StoredPlayer().currencies.softCurrency, 550);
  EXPECT_TRUE(std::ranges::any_of(stage.Events, [](auto& event) { return event.contains("Shop~SC"); }));
  System<Clock>().Sleep(DateTime(2026, 6, 1, 23, 59, 59) - System<Clock>().UtcNow());
  EXPECT_FALSE(Store().CanBuy("daily-coins"));
  stage.Pass(1.1, 0.1);
  EXPECT_TRUE(Store().CanBuy("daily-coins"));
}

TEST_F(StoreTest, ALimitThatWasReachedOnAnotherPhoneCostsOneVideo) {
  Vendors::ScriptedAdNetwork::Current().Script = Vendors::AdScript{.RewardAt = 0.1};
  AdLoader::RequestAds();
  stage.PassUntil([&] { return stage.GetService<IAdsService>().CanShowVideoAd(); });
  stage.ChangePlayer([](auto& player) { player.dailyPurchases["daily-coins"] = {DateTime(2026, 6, 1), 3}; });
  stage.ExpectLog("StatusCode=403");
  EXPECT_EQ(Buy("daily-coins"), Error);
  EXPECT_FALSE(Store().CanBuy("daily-coins"));
}

// The player has left the store and come back.
TEST_F(StoreTest, ASecondTapDuringAPurchaseIsTheSamePurchase) {
  stage.Credit("hardCurrency", 20);
  Record("coins1").PurchaseDailyTimes = 2;
  stage.Services.Add({.Path = "/purchases", .Delay = 5});
  struct Screen : Owner {};
  auto screen = std::make_unique<Screen>();
  const auto first = Store().Buy("coins1", *screen);
  stage.Pass(1);
  screen.reset();
  EXPECT_EQ(Buy("coins1"), Success);
  EXPECT_EQ(stage.Await(first), Success);
  EXPECT_FALSE(Store().TakeLateResult()) << "the store shows it";
  EXPECT_EQ(Gems(), 20);
  EXPECT_TRUE(Store().CanBuy("coins1"));
  EXPECT_EQ(Buy("coins1"), Success);
  EXPECT_EQ(Gems(), 10) << "this was another one";
  EXPECT_FALSE(Store().CanBuy("coins1"));
}

TEST_F(StoreTest, ASecondVideoDuringAPurchasePaysForAnother) {
  Vendors::ScriptedAdNetwork::Current().Script = Vendors::AdScript{.RewardAt = 0.1};
  AdLoader::RequestAds();
  stage.Services.Add({.Path = "/purchases", .Delay = 20});
  std::vector<Task<PurchaseCompleteResult>> purchases;
  for (int video = 1; video <= 2; ++video) {
    stage.PassUntil([&] { return stage.GetService<IAdsService>().CanShowVideoAd(); });
    purchases.push_back(Store().Buy("daily-gems"));
    stage.PassUntil([&] { return Requests() == video; });
  }
  for (const auto& purchase : purchases) EXPECT_EQ(stage.Await(purchase), Success);
  EXPECT_EQ(Gems(), 10 + 2 + 2);
  EXPECT_FALSE(Store().CanBuy("daily-gems"));
}

TEST_F(StoreTest, ThePaySheetPaysOrCancels) {
  for (const std::function<void()>& cancel :
       {std::function<void()>([&] { stage.Tap("Cancel"); }), std::function<void()>([&] { stage.PressBack(); })}) {
    const auto purchase = Store().Buy("gems1");
    OpenPaySheet();
    cancel();
    EXPECT_EQ(stage.Await(purchase), IapError);
  }
  EXPECT_EQ(Requests(), 0);

  const auto purchase = Store().Buy("gems1");
  OpenPaySheet();
  EXPECT_EQ(stage.TextOf("Product"), "50 Gems");
  EXPECT_EQ(stage.TextOf("Price"), "$0.99");
  stage.Tap("Pay");
  stage.PressBack();
  EXPECT_EQ(stage.Await(purchase), Success);
  EXPECT_EQ(stage.Await(Balances().Get())->HardCurrency, 60);
  EXPECT_EQ(results, (Texts{"gems1 IapError", "gems1 IapError", "gems1 Success"}));
  EXPECT_EQ(Rows() + AppStore().UnfinishedPayments().size(), 0u);
  EXPECT_FALSE(stage.Find("PaySheet"));
}

TEST_F(StoreTest, GemsForRealMoneyAreReportedLikeAnyTransaction) {
  stage.Await(Balances().Get());
  stage.Events.clear();
  AppStore().NextOutcome = Outcome::Pay;
  EXPECT_EQ(Buy("gems1"), Success);
  stage.Pass(1);
  EXPECT_EQ(
      std::ranges::count_if(stage.Events,
                            [](const std::string& event) {
                              return event.starts_with("kv_virtual_transaction credit_current=10 credit_delta=50 ") &&
                                     event.ends_with("transaction_source=Store");
                            }),
      1);
}

TEST_F(StoreTest, OtherPurchasesWaitForAPaymentAndLeaveItsPopup) {
  AppStore().NextOutcome = Outcome::Pay;
  AppStore().OutcomeDelay = 2;
  const auto purchase = Store().Buy("gems1");
  EXPECT_EQ(Buy("gems2"), PurchaseInProgress);
  EXPECT_EQ(Buy("coins1"), PurchaseInProgress);
  EXPECT_EQ(stage.Await(Store().BuyRawIpa("pawnshop-sell-items")).Result, PurchaseInProgress);
  stage.PassUntilShown(PleaseWait, 1);

  AppStore().PayUnasked("gems2");
  EXPECT_TRUE(IsWaiting());
  EXPECT_EQ(stage.Await(purchase), Success);
  EXPECT_FALSE(IsWaiting());
  EXPECT_EQ(results,
            (Texts{"gems2 PurchaseInProgress", "coins1 PurchaseInProgress", "gems2 Success late", "gems1 Success"}));
  EXPECT_EQ(Gems(), 10 + 130 + 50);
}

TEST_F(StoreTest, APaymentAfterTheTimeOutIsDeliveredAllTheSame) {
  Store().Buy("gems1");
  OpenPaySheet();
  stage.ExpectLog("lock purchase timeout ...");
  stage.Pass(70, 1);
  EXPECT_EQ(results, Texts{"gems1 IapError"});
  stage.Tap("Pay");
  stage.Pass(0.6);
  EXPECT_EQ(results, (Texts{"gems1 IapError", "gems1 Success late"}));
  EXPECT_EQ(Gems(), 60);
}

TEST_F(StoreTest, ALatePaymentAndTheRetryOfItsPurchaseAreBothDelivered) {
  AppStore().NextOutcome = Outcome::Pay;
  AppStore().OutcomeDelay = 70;
  Store().Buy("gems1");
  stage.ExpectLog("lock purchase timeout ...");
  stage.Pass(65, 1);
  AppStore().OutcomeDelay = 20;
  Store().Buy("gems1");
  stage.Pass(30, 1);
  EXPECT_EQ(results, (Texts{"gems1 IapError", "gems1 Success", "gems1 Success late"}));
  EXPECT_EQ(Gems(), 10 + 50 + 50);
}

TEST_F(StoreTest, ASecondTapDeliversWhatHasBeenPaidForAndTakesNoMoney) {
  AppStore().NextOutcome = Outcome::Pay;
  stage.Services.Add({.Path = "/purchases", .Times = 3, .Status = 503});
  ExpectThreeFailedAttempts();
  EXPECT_EQ(Buy("gems1"), Error);
  AppStore().NextOutcome = Outcome::Decline;
  EXPECT_EQ(Buy("gems1"), Success);
  EXPECT_EQ(Buy("gems1"), IapError) << "this is a new purchase";
  EXPECT_EQ(Gems(), 60);

  results.clear();
  stage.Services.Add({.Path = "/purchases", .Delay = 1});
  AppStore().PayUnasked("gems1");
  stage.Pass(0.5);
  EXPECT_EQ(Buy("gems1"), Success);
  EXPECT_EQ(results, Texts{"gems1 Success"}) << "one payment has one result";
  EXPECT_EQ(Gems(), 110);
}

TEST_F(StoreTest, APaidOfferThatCostsAVideoByNowIsDeliveredOnce) {
  stage.AllowLog("Error on request");
  stage.AllowLog("[StoreModel] StatusCode=");
  AppStore().NextOutcome = Outcome::Pay;
  stage.Services.Add({.Path = "/purchases", .Times = 3, .Status = 503});
  EXPECT_EQ(Buy("gems1"), Error);
  Record("gems1").PriceType = "ads";
  stage.Services.Add({.Path = "/purchases", .Times = Trouble::Always, .Drop = true});
  stage.Await(Store().SendPendingDeliveries(), 200);
  stage.Services.ClearTrouble();
  stage.Await(Store().SendPendingDeliveries());
  stage.Await(stage.GetService<GameApiClient>().RepeatClaims());
  EXPECT_EQ(Gems(), 60);
}

TEST_F(StoreTest, WhatIsOwedIsRequestedEachMinuteUntilItArrives) {
  stage.AllowLog("Error on request");
  stage.AllowLog("[StoreModel] StatusCode=503");
  stage.Services.Add({.Path = "/purchases", .Times = Trouble::Always, .Status = 503});
  Vendors::ScriptedAdNetwork::Current().Script = Vendors::AdScript{.RewardAt = 0.1};
  AdLoader::RequestAds();
  for (const char* offer : {"gems1", "gems2", "daily-gems", "daily-gems"}) {
    AppStore().NextOutcome = Outcome::Pay;
    stage.PassUntil([&] { return stage.GetService<IAdsService>().CanShowVideoAd(); });
    EXPECT_EQ(Buy(offer), Error);
  }
  EXPECT_FALSE(Store().CanBuy("daily-gems")) << "both videos count";
  const int attempts = Requests();
  stage.Pass(10 * 60, 0.25);
  EXPECT_GT(Requests(), attempts + 4 * 9);
  EXPECT_LT(Requests(), attempts + 4 * 4 * 10) << "up to four attempts for each";
  EXPECT_EQ(Gems(), 10);

  stage.Services.ClearTrouble();
  stage.Pass(70, 0.25);
  EXPECT_EQ(Gems(), 10 + 50 + 130 + 2 + 2);
  const int all = Requests();
  stage.Pass(10 * 60, 0.25);
  EXPECT_EQ(Requests(), all);
}

TEST_F(StoreTest, AnotherPlayerSeesNoLateResultOfTheLastOne) {
  AppStore().PayUnasked("gems1");
  stage.PassUntil([&] { return results == Texts{"gems1 Success late"}; });
  stage.GetService<SignalDispatcher>().Dispatch<GameUserChangedSignal>();
  EXPECT_FALSE(Store().TakeLateResult());
}

// The app store reports it when the payer has logged out.
TEST_F(StoreTest, ALatePaymentIsForWhoHasAskedForItUnlessTheyCanNeverComeBack) {
  AppStore().NextOutcome = Outcome::Pay;
  AppStore().OutcomeDelay = 70;
  const auto replacePlayer = [&](bool isGuest) {
    const std::string previous = GameApiClient::SignedInUser();
    KvApp::Auth().LogoutGameUser();
    stage.Await(KvApp::Auth().LoginWithInstallation());
    stage.Await(stage.GetService<GameApiClient>().PostProfileInfo("Other", "default"));
    stage.GetService<SignalDispatcher>().Dispatch(GameUserChangedSignal{previous, isGuest});
    return previous;
  };
  const auto payLate = [&](bool isGuest) {
    stage.ExpectLog("lock purchase timeout ...");
    Store().Buy("gems1");
    stage.Pass(65, 1);
    const std::string payer = replacePlayer(isGuest);
    stage.Pass(10, 1);
    return payer;
  };
  const std::string payer = payLate(false);
  EXPECT_EQ(Requests(), 0);
  EXPECT_EQ(AppStore().UnfinishedPayments().size(), 0u);
  const auto rows = stage.GetService<SQLDatabase>().GetTable<PendingDelivery>();
  ASSERT_EQ(rows.size(), 1u);
  EXPECT_EQ(rows[0].GameUserId, payer);

  payLate(true);
  EXPECT_EQ(results.back(), "gems1 Success late") << "the next player's";
  EXPECT_EQ(Requests(), 1);
  stage.GetService<SignalDispatcher>().Dispatch(GameUserChangedSignal{payer, true});
  stage.Await(Store().SendPendingDeliveries());
  EXPECT_EQ(Requests(), 2);
  EXPECT_EQ(Rows(), 0u);
}

TEST_F(StoreTest, APaymentWaitsForItsPayerWhenAnotherPlayerLogsInDuringThePaySheet) {
  AppStore().NextOutcome = Outcome::Pay;
  AppStore().OutcomeDelay = 5;
  const std::string payer = GameApiClient::SignedInUser();
  const auto purchase = Store().Buy("gems1");
  KvApp::Auth().LogoutGameUser();
  stage.Await(KvApp::Auth().LoginWithInstallation());
  stage.ExpectLog("Another game user has logged in");
  EXPECT_EQ(stage.Await(purchase), Error);
  EXPECT_EQ(Requests(), 0);
  const auto rows = stage.GetService<SQLDatabase>().GetTable<PendingDelivery>();
  ASSERT_EQ(rows.size(), 1u);
  EXPECT_EQ(rows[0].GameUserId, payer);
}

TEST_F(StoreTest, ALatePaymentIsForTheLastPlayerWhoHasAskedForItsProduct) {
  AppStore().NextOutcome = Outcome::NoResponse;
  const auto askForGems = [&] {
    stage.ExpectLog("lock purchase timeout ...");
    Store().Buy("gems1");
    stage.Pass(65, 1);
    return GameApiClient::SignedInUser();
  };
  const std::string first = askForGems();
  KvApp::Auth().LogoutGameUser();
  stage.Await(KvApp::Auth().LoginWithInstallation());
  stage.Await(stage.GetService<GameApiClient>().PostProfileInfo("Other", "default"));
  askForGems();
  AppStore().PayUnasked("gems1");
  stage.Pass(1);
  EXPECT_EQ(results.back(), "gems1 Success late");
  const auto expected = stage.GetService<SQLDatabase>().GetTable<ExpectedPayment>();
  ASSERT_EQ(expected.size(), 1u) << "the payment has come";
  EXPECT_EQ(expected[0].GameUserId, first);
}

TEST_F(StoreTest, ACancelledSecondTapLeavesTheFirstPaymentToItsPlayer) {
  stage.ExpectLog("lock purchase timeout ...");
  AppStore().NextOutcome = Outcome::Pay;
  AppStore().OutcomeDelay = 70;
  Store().Buy("gems1");
  stage.Pass(65, 1);
  AppStore().NextOutcome = Outcome::Decline;
  AppStore().OutcomeDelay = 0;
  EXPECT_EQ(Buy("gems1"), IapError);
  const std::string payer = GameApiClient::SignedInUser();
  KvApp::Auth().LogoutGameUser();
  stage.Await(KvApp::Auth().LoginWithInstallation());
  stage.Pass(10, 1);
  const auto rows = stage.GetService<SQLDatabase>().GetTable<PendingDelivery>();
  ASSERT_EQ(rows.size(), 1u);
  EXPECT_EQ(rows[0].GameUserId, payer);
}

TEST_F(StoreTest, APaymentKeepsItsKindWhenTheDirectSaleGetsAnotherProduct) {
  AppStore().NextOutcome = Outcome::Pay;
  EXPECT_EQ(stage.Await(Store().BuyRawIpa("pawnshop-sell-items")).Result, Success);
  const_cast<GameConfig&>(stage.GetService<GameConfigRepository>().GetConfig()).PawnDirectSaleProductId = "gems1";
  stage.Await(Store().SendPendingDeliveries());
  EXPECT_EQ(Requests(), 0);
  EXPECT_EQ(Rows(), 1u);
}

TEST_F(StoreTest, TheDirectSaleGetsItsReceiptAndItsPaymentWaitsForItsOwnRequest) {
  AppStore().NextOutcome = Outcome::Pay;
  const auto payment = Store().BuyRawIpa("pawnshop-sell-items");
  EXPECT_EQ(Buy("gems1"), PurchaseInProgress);
  const RawPurchase purchase = stage.Await(payment);
  EXPECT_EQ(purchase.Result, Success);
  EXPECT_EQ(results.size(), 1u);

  stage.Kill();
  AppStore().PayUnasked("pawnshop-sell-items");  // before the configuration says what it is
  Play();
  stage.Await(Store().SendPendingDeliveries());
  EXPECT_EQ(Requests(), 0);
  EXPECT_EQ(Rows(), 2u);
  Store().Pending().Remove(purchase.Receipt);
  EXPECT_EQ(Rows(), 1u);
}

TEST_F(StoreTest, APaymentWhoseRowCannotBeWrittenStaysUnfinished) {
  Sqlite file(stage.GetService<SQLDatabase>().DBPath());
  file.Run("create trigger full before insert on PendingDelivery begin select raise(abort, 'disk full'); end");
  AppStore().NextOutcome = Outcome::Pay;
  stage.ExpectLog("disk full");
  EXPECT_EQ(Buy("gems1"), Error);
  const std::string receipt = AppStore().UnfinishedPayments().at(0).Receipt;
  stage.ExpectLog("ExistingPurchasePending");
  EXPECT_EQ(stage.Await(Store().BuyRawIpa("gems1")).Result, PurchaseInProgress);

  file.Run("drop trigger full");
  stage.Await(Store().SendPendingDeliveries());
  EXPECT_EQ(Gems(), 60);
  EXPECT_EQ(results, (Texts{"gems1 Error", "gems1 Success late"}));
  for (const Texts& lines : {stage.Log(), stage.Events})
    for (const std::string& line : lines) EXPECT_FALSE(line.contains(receipt)) << line;
}

TEST_F(StoreTest, APendingDeliveryIsSentOnceAndOnlyForItsOwnPlayer) {
  AppStore().NextOutcome = Outcome::Pay;
  stage.Services.Add({.Path = "/purchases", .Delay = 1});
  const auto purchase = Store().Buy("gems1");
  stage.PassUntil([&] { return Requests() == 1; });
  stage.Await(Store().SendPendingDeliveries());
  EXPECT_EQ(stage.Await(purchase), Success);
  EXPECT_EQ(results, Texts{"gems1 Success"});

  // Neither a refusal nor a response without rewards removes the row.
  stage.Services.Add({.Path = "/purchases", .Status = 404});
  stage.Services.Add({.Path = "/purchases", .Status = 200, .Body = R"({"rewards": [], "currencies": {}})"});
  stage.ExpectLog("StatusCode=404");
  stage.ExpectLog("PurchaseStoreItemResult is null.");
  EXPECT_EQ(Buy("gems1"), Error);
  stage.Await(Store().SendPendingDeliveries());
  EXPECT_EQ(results.size(), 2u) << "a failure while loading is only logged";

  stage.Await(Balances().Get());
  KvApp::Auth().LogoutGameUser();
  stage.Await(KvApp::Auth().LoginWithInstallation());
  stage.Await(Store().SendPendingDeliveries());
  EXPECT_EQ(Requests(), 3);
  EXPECT_EQ(Rows(), 1u);
}

// A real kill can come between two statements: here, after the row and before the app store's "complete".
TEST_F(StoreTest, APaymentThatIsBothARowAndUnfinishedIsDeliveredOnce) {
  AppStore().NextOutcome = Outcome::Pay;
  const auto receipt = stage.Await(KvShop::Shop().BuyWithIAP(*KvShop::Shop().GetProduct("gems1"))).Receipt;
  Store().Pending().Accept(receipt);
  Sqlite(stage.DataFolder() / "AppStorePayments.db").Run("insert into Payment values (?, 'gems1')", receipt);

  stage.Kill();
  AppStore().IsReachable = false;
  stage.LoadConfiguration();
  stage.Await(Store().SendPendingDeliveries());
  AppStore().IsReachable = true;
  stage.Pass(0.3);
  EXPECT_EQ(Gems(), 60);
}

// The app store has the payment from the tap on, and reports it only when its sheet has gone.
TEST_F(StoreTest, APaymentThatIsAboutToBeReportedIsLeftToItsPurchase) {
  const auto purchase = Store().Buy("gems1");
  OpenPaySheet();
  stage.Get<Button>("Pay").Click();
  stage.PassUntil([] { return !AppStore().UnfinishedPayments().empty(); });
  Store().SendPendingDeliveries();
  AppStore().PayUnasked("gems2");
  EXPECT_EQ(stage.Await(purchase), Success);
  EXPECT_EQ(results, (Texts{"gems2 Success late", "gems1 Success"}));
  EXPECT_EQ(Gems(), 10 + 130 + 50);
}

TEST_F(StoreTest, ARowThatCannotBeRemovedIsNotSentAgainInThisRun) {
  Sqlite file(stage.GetService<SQLDatabase>().DBPath());
  file.Run("create trigger full before delete on PendingDelivery begin select raise(abort, 'disk full'); end");
  AppStore().NextOutcome = Outcome::Pay;
  stage.ExpectLog("disk full");
  EXPECT_EQ(Buy("gems1"), Success);
  stage.Await(Store().SendPendingDeliveries());
  EXPECT_EQ(Gems(), 60);
  const std::string receipt = Store().Pending().OfSignedInPlayer().at(0).Receipt;
  for (const std::string& line : stage.Log()) EXPECT_FALSE(line.contains(receipt)) << line;
}

TEST_F(StoreTest, AKillInAnyFrameAfterPayLosesNothing) {
  stage.Http.Latency = 0.02;
  stage.Services.Add({.Path = "/purchases", .Times = Trouble::Always, .Delay = 0.04});
  std::set<std::string> states;
  for (int frames = 0, isOver = false; !isOver; ++frames) {
    SCOPED_TRACE(frames);
    const int before = stage.Await(Balances().Get())->HardCurrency;
    const auto purchase = Store().Buy("gems1");
    OpenPaySheet();
    stage.Get<Button>("Pay").Click();
    for (int frame = 0; frame < frames; ++frame) stage.Pass(1.0 / 60);
    isOver = purchase.IsFinished();
    states.insert(
        Format("unfinished={0} rows={1} granted={2}", AppStore().UnfinishedPayments().size(), Rows(), Gems() - before));

    stage.Kill();
    Play();
    stage.Await(Store().SendPendingDeliveries());
    ASSERT_EQ(Gems() - before, 50);
    ASSERT_EQ(stage.Await(Balances().Get())->HardCurrency, Gems());
    ASSERT_EQ(Rows() + AppStore().UnfinishedPayments().size(), 0u);
  }
  for (const char* state : {"unfinished=1 rows=0 granted=0", "unfinished=0 rows=1 granted=0",
                            "unfinished=0 rows=1 granted=50", "unfinished=0 rows=0 granted=50"})
    EXPECT_TRUE(states.contains(state)) << state;
}

TEST_F(StoreJourney, ThePaymentOutlastsAServerThatIsDownOrInMaintenance) {
  AppStore().NextOutcome = Outcome::Pay;
  stage.Services.Add({.Path = "/purchases", .Times = 6, .Status = 503});
  ExpectThreeFailedAttempts();
  EXPECT_EQ(Buy("gems1"), Error);
  ExpectThreeFailedAttempts();
  stage.Kill();
  Play();  // still down, which doesn't keep the player from the lobby
  EXPECT_EQ(Gems(), 10);

  AppStore().NextOutcome = Outcome::Pay;
  stage.Services.Add(LocalServices::ParseTrouble("/cratewyn/* maintenance"));
  EXPECT_EQ(Buy("gems2"), Error);
  stage.PassUntilShown("We're doing maintenance.");
  EXPECT_FALSE(IsWaiting());

  stage.Services.ClearTrouble();
  stage.Restart();
  AppStore().PayUnasked("gems3");  // unfinished, like the payment of a game that was killed right after Pay
  Play();
  EXPECT_EQ(Gems(), 10 + 50 + 130 + 280);
  EXPECT_EQ(Rows() + AppStore().UnfinishedPayments().size(), 0u);
}

// The response could report maintenance, which opens the router.
TEST(OwedPayment, IsNotRequestedDuringAMatch) {
  Testing::MatchStage stage(StartAt::FirstFrame);
  stage.PlayToLobby();
  stage.PassUntil([] { return KvShop::Shop().IsInitialized(); });
  stage.AllowLog("Error on request");
  stage.ExpectLog("[StoreModel] StatusCode=503");
  stage.Services.Add({.Path = "/purchases", .Times = 3, .Status = 503});
  ScriptedBilling::Current().NextOutcome = Outcome::Pay;
  EXPECT_EQ(stage.Await(stage.GetService<StoreController>().Buy("gems1")), Error);
  stage.JoinMatch();
  stage.Services.Add(LocalServices::ParseTrouble("/purchases maintenance"));
  stage.Pass(70, 0.25);
  EXPECT_TRUE(System<Scenes>().IsLoaded(SceneNameConstants::GameMain));
}

TEST_F(StoreJourney, ThePaySheetOutlastsTheRouter) {
  const auto purchase = Store().Buy("gems1");
  OpenPaySheet();
  stage.GetService<RouterService>().OpenRouter(RoutingSource::Initialization);
  stage.Pass(0.2);
  stage.PlayToLobby();
  stage.Tap("Pay");
  EXPECT_EQ(stage.Await(purchase), Success);
  EXPECT_FALSE(IsWaiting());
  EXPECT_EQ(Gems(), 60);
}

}  // namespace
}  // namespace Gavelon
