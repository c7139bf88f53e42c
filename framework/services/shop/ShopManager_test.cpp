#include "framework/services/shop/ShopManager.h"

#include <gtest/gtest.h>

#include "engine/data/Text.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/persistence/KvObjectSerializer.h"
#include "framework/services/shop/CreditManager.h"
#include "framework/services/shop/KvShop.h"
#include "testing/GameStage.h"
#include "vendors/billing/ScriptedBilling.h"

namespace KvKit {
namespace {

using Vendors::ScriptedBilling;
using enum ScriptedBilling::Outcome;
using enum PurchaseFailureReason;
using Counts = std::map<std::string, int>;

// The store ids are those of products that the app store has. An asset may hold members that the shop doesn't read.
constexpr std::string_view TestProducts = R"({"products": [
  {"Name": "pack", "isIap": true, "storeInfo": {"DefaultStoreID": "gavelon.gems2", "GoogleStoreID": "gavelon.gems1"},
   "creditsToReceive": [{"Name": "tickets", "Value": 10}], "bonusToReceive": [{"Name": "tickets", "Value": 12}]},
  {"Name": "other", "isIap": true, "storeInfo": {"DefaultStoreID": "gavelon.gems2"}},
  {"Name": "unlock", "productType": "KvNonConsumable", "isIap": true, "storeInfo": {"DefaultStoreID": "gavelon.gems3"},
   "creditsToReceive": [{"Name": "tickets", "Type": 1, "Value": 1}]},
  {"Name": "club", "productType": "KvSubscription", "isIap": true, "storeInfo": {"DefaultStoreID": "gavelon.gems4"}},
  {"Name": "unlisted", "isIap": true, "requiredSubscriptions": ["club"], "unfolded": true, "specificStoreInfo": true},
  {"Name": "pack", "hidden": true}
]})";

// The shop on the test's products, with the app store's stand-in.
class ShopTest : public testing::Test {
 protected:
  ShopTest() { Start(); }

  void Start() {
    KvShop::Shop().UnexpectedPaymentEvent.Clear();  // the game's store would complete the payments
    KvShop::Shop().LoadProductConfigurationFromExternal({FromJson<KvProductConfig>(TestProducts)});
    stage.PassUntil([] { return KvShop::Shop().IsInitialized(); });
    std::vector<Vendors::ProductDefinition> definitions;
    for (const KvProduct& product : KvShop::Shop().Products())
      definitions.push_back({product.Name, product.StoreId, product.Type});
    stage.Await(AppStore().Initialize("", definitions));
  }

  static ScriptedBilling& AppStore() { return ScriptedBilling::Current(); }
  static KvProduct& Product(std::string_view name) { return *KvShop::Shop().GetProduct(name); }
  static double Tickets() { return KvShop::Credits().GetCreditValue("tickets"); }
  static void SetStore(StoreName store) { const_cast<BuildConfig&>(BuildConfig::Get()).store = store; }

  static Task<IAPPurchaseCompleted> Buy(std::string_view name, ScriptedBilling::Outcome outcome, double delay = 0) {
    AppStore().NextOutcome = outcome;
    AppStore().OutcomeDelay = delay;
    return KvShop::Shop().BuyWithIAP(Product(name));
  }

  Testing::GameStage stage;
};

TEST_F(ShopTest, APurchaseGrantsItsBonusIsCountedAndStaysUnfinished) {
  EXPECT_EQ(Product("pack").IAPPrice(), "$0.99");
  const IAPPurchaseCompleted purchase = stage.Await(Buy("pack", Pay));
  EXPECT_TRUE(purchase.Succeeded);
  EXPECT_EQ(Tickets(), 12);
  ASSERT_EQ(stage.Events.size(), 3u);
  EXPECT_TRUE(stage.Events[0].starts_with("kv_iap_request product_id=pack tcurrency_code=USD tiap_id="));
  EXPECT_TRUE(stage.Events[0].ends_with(" tprice=0.99"));
  EXPECT_EQ(stage.Events[2], Replace(stage.Events[0], "request", "purchase") + " tpurchase_restore=0");
  stage.ExpectLog("ExistingPurchasePending");
  EXPECT_EQ(stage.Await(Buy("pack", Pay)).FailureReason, ExistingPurchasePending);

  // Every start reports the payment again, as a restoration without the bonus, until it is completed.
  stage.Kill();
  Start();
  stage.Pass(0.1);
  EXPECT_GE(Product("pack").PurchaseCount, 2);
  EXPECT_EQ(Tickets(), 12 + 10 * (Product("pack").PurchaseCount - 1));
  KvShop::IAP().CompletePayment(purchase.Receipt);
  const double tickets = Tickets();
  stage.Kill();
  Start();
  stage.Pass(0.1);
  EXPECT_EQ(Tickets(), tickets);
}

TEST_F(ShopTest, FailuresCarryTheirReason) {
  EXPECT_EQ(stage.Await(Buy("pack", Cancel)).FailureReason, UserCancelled);
  EXPECT_EQ(stage.Await(Buy("pack", Decline)).FailureReason, PaymentDeclined);

  AppStore().NotForSale = {"other"};
  AppStore().Owned = {"unlock", "club"};
  AppStore().Subscriptions["club"] = {.IsSubscribed = true};
  const std::tuple<const char*, PurchaseFailureReason, const char*> refusals[] = {
      {"unlisted", ProductUnavailable, "Buy[unlisted] FAIL. Not purchasing product, product not found"},
      {"other", PurchasingUnavailable, "product is not available for purchase"},
      {"unlock", DuplicateTransaction, "DuplicateTransaction; ErrorCode: unknown"},
      {"club", DuplicateTransaction, "DuplicateTransaction; ErrorCode: unknown"},
  };
  for (const auto& [name, reason, log] : refusals) {
    stage.ExpectLog(log);
    const auto purchase = Buy(name, Pay);
    ASSERT_TRUE(purchase.HasSucceeded()) << name;
    EXPECT_FALSE(purchase.Result().Succeeded) << name;
    EXPECT_EQ(purchase.Result().FailureReason, reason) << name;
  }
  EXPECT_EQ(Product("unlisted").IAPPrice(), "Unavailable");
  EXPECT_TRUE(AppStore().UnfinishedPayments().empty());
}

TEST_F(ShopTest, AResultEndsOnlyThePurchaseOfItsOwnProduct) {
  int unexpected = 0;
  const Subscription counting = KvShop::Shop().UnexpectedPaymentEvent.Listen([&] { ++unexpected; });
  const auto purchase = Buy("pack", Pay, 1);
  AppStore().PayUnasked("other");
  AppStore().Failed("other", UserCancelled);
  stage.ExpectLog("The restored product stranger is not registered and will be skipped");
  AppStore().PayUnasked("stranger");
  EXPECT_THROW(Buy("other", Pay), PurchaseInProgressException);
  EXPECT_TRUE(purchase.IsRunning());

  EXPECT_EQ(stage.Await(purchase).Receipt, AppStore().UnfinishedPayments().at(2).Receipt);
  EXPECT_EQ(Tickets(), 12) << "it still counts as a purchase, with its bonus";
  EXPECT_EQ(unexpected, 2);
}

TEST_F(ShopTest, TheNextPurchaseMayStartInsideAResult) {
  Task<IAPPurchaseCompleted> next;
  Buy("pack", Pay).Then([&](const auto&) { next = Buy("other", Pay); });
  stage.Pass(0.1);
  EXPECT_TRUE(stage.Await(next).Succeeded);
}

TEST_F(ShopTest, TheTimeOutBelongsToItsPurchase) {
  SetStore(StoreName::Apple);
  const auto first = Buy("pack", NoResponse);
  stage.Pass(50, 1);
  stage.ExpectLog("A restoration has ended the purchase");
  stage.Await(KvShop::Shop().RestorePurchases());
  EXPECT_FALSE(stage.Await(first).Succeeded);

  const auto second = Buy("pack", NoResponse);
  stage.Pass(59, 1);
  EXPECT_TRUE(second.IsRunning());
  stage.ExpectLog("lock purchase timeout ...");
  stage.Pass(2, 1);
  EXPECT_EQ(stage.Await(second, 0.1).FailureReason, PurchasingUnavailable);
}

TEST_F(ShopTest, RestoresWhatThePlayerOwnsOnce) {
  stage.ExpectLog("No product with ID: 'unlisted'");
  EXPECT_THROW(stage.Await(KvShop::Shop().RestorePurchases()), std::runtime_error);
  AppStore().Owned = {"unlock"};
  stage.ExpectLog("No product with ID: 'unlisted'");
  stage.Await(KvShop::Shop().RestorePurchases());
  EXPECT_EQ(Tickets(), 1);
  EXPECT_FALSE(Product("unlock").IsPurchasable());

  SetStore(StoreName::Apple);
  stage.Await(KvShop::Shop().RestorePurchases());
  EXPECT_EQ(Tickets(), 1);
  Product("unlock").PurchaseCount = 0;
  stage.Await(KvShop::Shop().RestorePurchases());
  EXPECT_EQ(Tickets(), 2);
}

TEST_F(ShopTest, ASubscriptionCanBeBoughtUnlessItIsActive) {
  EXPECT_FALSE(KvShop::Shop().GetSubscriptionInfo("club"));
  stage.Await(Buy("club", Pay));
  EXPECT_EQ(KvShop::Shop().UnpurchasableProducts(), std::vector{&Product("club")});
  AppStore().Subscriptions["club"].IsExpired = true;
  EXPECT_TRUE(Product("club").IsPurchasable());
  stage.ExpectLog("Product pack not found as subscription.");
  EXPECT_FALSE(KvShop::Shop().GetSubscriptionInfo("pack"));
}

TEST_F(ShopTest, SellsForCredits) {
  stage.ExpectLog("Invalid Product Type loaded");
  KvShop::Shop().LoadProductConfigurationFromExternal({FromJson<KvProductConfig>(std::string_view(R"({"products": [
    {"Name": "hat", "paymentMethods": [{"credits": [{"Name": "tickets", "Value": 3}]}]},
    {"Name": "owned", "productType": "KvNonConsumable", "paymentMethods": [{"credits": []}]},
    {"Name": "odd", "productType": "KvGift"}]})"))});
  std::vector<PurchaseAttemptedEventType> attempts;
  const Subscription listening = KvShop::Shop().PurchaseAttemptedEvent.Listen(
      [&](const KvProduct&, PurchaseAttemptedEventType outcome) { attempts.push_back(outcome); });
  const auto buy = [](const char* name, int price) {
    return KvShop::Shop().BuyWithCredits(Product(name), {.Id = price});
  };

  KvShop::Credits().SetCredits("tickets", 5, "Test");
  EXPECT_TRUE(buy("hat", 0));
  EXPECT_FALSE(buy("hat", 0));
  EXPECT_TRUE(stage.Events.back().ends_with(
      "fail_transaction_credit=tickets fail_credit_current=2 fail_credit_delta=3 fail_transaction_source=hat"));
  EXPECT_FALSE(buy("owned", 0));
  EXPECT_THROW(buy("hat", 1), std::invalid_argument);
  using enum PurchaseAttemptedEventType;
  EXPECT_EQ(attempts, (std::vector{Success, NotEnoughCurrency, NotPurchasable}));
  EXPECT_EQ(KvObjectSerializer::LoadOrDefault<Counts>("_KvProductCount").at("hat"), 1);
}

TEST(ShopStart, UnreadableCountsCostALogLine) {
  Testing::GameStage stage;
  KvObjectSerializer::SerializeAndSave("_KvProductCount", std::string("broken"));
  stage.ExpectLog("The stored object _KvProductCount can't be read");
  stage.Kill();
  stage.Pass(0.1);
  EXPECT_EQ(KvShop::Shop().GetProduct("gems1")->IAPPrice(), "$0.99");
}

TEST(ShopStart, ANegativeCountStartsAgainFromZero) {
  Testing::GameStage stage;
  KvObjectSerializer::SerializeAndSave("_KvProductCount", Counts{{"gems1", -2}, {"gems2", 3}});
  stage.Kill();
  EXPECT_EQ(KvShop::Shop().GetProduct("gems1")->PurchaseCount, 0);
  EXPECT_EQ(KvShop::Shop().GetProduct("gems2")->PurchaseCount, 3);
}

TEST(ShopStart, NamesTheAppStoreOfTheBuild) {
  Testing::GameStage stage;
  for (const auto& [store, name] : {std::pair(StoreName::Apple, "AppleAppStore"),
                                    {StoreName::Amazon, "AmazonApps"},
                                    {StoreName::Google, "GooglePlay"}}) {
    const_cast<BuildConfig&>(BuildConfig::Get()).store = store;
    IAPManagerFactory::Create()->InitializeProducts({});
    EXPECT_EQ(ScriptedBilling::Current().StoreName, name);
  }
}

TEST(ShopStart, QuittingBeforeTheShopHasStartedKeepsTheCounts) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  KvObjectSerializer::SerializeAndSave("_KvProductCount", Counts{{"gems1", 3}});
  stage.PassUntil([&] { return stage.Find("Accept"); });
  stage.Restart();
  EXPECT_EQ(KvObjectSerializer::LoadOrDefault<Counts>("_KvProductCount"), (Counts{{"gems1", 3}}));
}

TEST(ShopStart, ASilentAppStoreHoldsTheStartForFiveSecondsAndWorksWhenItWakesUp) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  ScriptedBilling::Current().IsReachable = false;
  stage.PassUntil([&] { return stage.Find("Accept"); });
  stage.Pass(0.5);
  stage.Tap("Accept");
  stage.PassUntil([] { return KvShop::Shop().GetProduct("gems1"); });
  const double start = System<Clock>().RealTime();
  stage.PassUntil(KvApp::IsInitialized);
  EXPECT_NEAR(System<Clock>().RealTime() - start, 5, 0.1);

  const KvProduct& gems = *KvShop::Shop().GetProduct("gems1");
  EXPECT_EQ(gems.IAPPrice(), "Unavailable");
  stage.ExpectLog("Cannot buy a product before initialization");
  EXPECT_EQ(stage.Await(KvShop::Shop().BuyWithIAP(gems)).FailureReason, PurchasingUnavailable);
  ScriptedBilling::Current().IsReachable = true;
  stage.Pass(0.1);
  EXPECT_EQ(gems.IAPPrice(), "$0.99");
}

TEST(ShopStart, TheDummyNeedsNoAppStore) {
  Testing::GameStage stage;
  System<PlatformInfo>().IsEditor = true;
  const auto dummy = IAPManagerFactory::Create();
  ShopManager shop(*dummy, KvShop::Credits());
  shop.Initialize();
  EXPECT_EQ(dummy->GetProductLocalizedPrice(*shop.GetProduct("gems1")), "Corvan$ 13.37");
  const auto purchase = shop.BuyWithIAP(*shop.GetProduct("gems1"));
  stage.Pass(1.9, 0.1);
  EXPECT_TRUE(purchase.IsRunning());
  const std::string receipt = stage.Await(purchase, 0.2).Receipt;
  EXPECT_EQ(receipt, dummy->UnfinishedPayments().at(0).Receipt);
}

}  // namespace
}  // namespace KvKit
