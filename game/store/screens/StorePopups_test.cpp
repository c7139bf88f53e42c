#include <gtest/gtest.h>

#include "framework/core/signals/SignalBoard.h"
#include "framework/services/shop/KvShop.h"
#include "framework/services/shop/ShopManager.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BuyCurrencyPopup.h"
#include "game/store/screens/StoreBasicPopupUI.h"
#include "testing/GameStage.h"
#include "vendors/billing/ScriptedBilling.h"

namespace Gavelon {
namespace {

using enum PurchaseCompleteResult;

TEST(StorePopups, EachResultIsShownWithItsReason) {
  Testing::GameStage stage;
  stage.LoadConfiguration();
  const struct {
    PurchaseCompleteResult result;
    const char* text;
  } cases[] = {
      {Success, "It's yours"},
      {IapError, "The app store didn't complete"},
      {AdNotAvailable, "No ad is available"},
      {AdIncompleteView, "has to play to the end"},
      {NotEnoughCurrency, "You don't have enough"},
      {PurchaseInProgress, "Another purchase"},
      {Error, "the game keeps trying by itself"},
      {InvalidReceipt, "the game keeps trying by itself"},
  };
  for (const auto& [result, text] : cases) {
    SCOPED_TRACE(text);
    const auto showing = ShowPurchaseResult({.Product = "gems1", .Result = result});
    stage.PassUntilShown(text);
    EXPECT_EQ(stage.Has("50"), result == Success) << "what was bought";
    stage.PressBack();
    stage.Await(showing, 1);
  }
}

class QuickBuyTest : public testing::Test {
 protected:
  QuickBuyTest() {
    stage.LoadConfiguration();
    stage.PassUntil([] { return KvShop::Shop().IsInitialized(); });
    listening = stage.GetService<SignalBoard>().AddPublishListener<BuyHcSignal>(
        [this](const BuyHcSignal& signal) { bought.push_back(signal.purchaseSignal.Product); });
  }

  Testing::GameStage stage;
  std::vector<std::string> bought;
  Subscription listening;
};

TEST_F(QuickBuyTest, OffersTheNextLargerPackWithItsPrice) {
  const struct {
    int balance, price;
    std::string currency;
    const char* pack;
    const char* text;
  } cases[] = {{2, 20, "hardCurrency", "gems1", "$0.99"},
               {0, 50, "hardCurrency", "gems2", "$2.49"},
               {0, 2000, "softCurrency", "coins2", "30"},
               {0, 3500, "hardCurrency", nullptr, "Nothing on the shelf"},
               {0, 10, "energy", nullptr, "Nothing on the shelf"}};
  for (const auto& test : cases) {
    SCOPED_TRACE(test.text);
    const auto showing = ShowBestOfferPopup(test.balance, test.price, test.currency);
    stage.PassUntilShown(test.text);
    if (test.pack) EXPECT_TRUE(stage.Find(test.pack));
    stage.PressBack();
    stage.Await(showing, 1);
  }
  EXPECT_TRUE(bought.empty());
}

TEST_F(QuickBuyTest, HasASceneForTesters) {
  stage.Open(SceneNameConstants::TestBuyHC);
  stage.PassUntilShown("$4.99");
  EXPECT_TRUE(stage.Has("190 more needed"));
}

TEST_F(QuickBuyTest, StaysOpenAfterAFailureAndTellsItsOpenerOfASuccess) {
  const auto showing = ShowBestOfferPopup(10, 28, "hardCurrency");
  stage.PassUntilShown("$0.99");
  stage.Pass(0.5);
  stage.Tap("gems1/Buy");
  stage.PassUntilShown("No money is taken");
  stage.Pass(0.4);
  stage.PressBack();
  stage.PassUntilShown("The app store didn't complete");
  stage.Pass(0.5);
  stage.PressBack();
  stage.Pass(1);
  EXPECT_TRUE(bought.empty());

  stage.Tap("gems1/Buy");
  stage.PassUntilShown("No money is taken");
  stage.Pass(0.4);
  stage.Tap("Pay");
  stage.Await(showing);
  EXPECT_EQ(bought, std::vector<std::string>{"gems1"});
}

TEST_F(QuickBuyTest, ClosesWhenAnEarlierPaymentArrives) {
  const auto showing = ShowBestOfferPopup(10, 28, "hardCurrency");
  stage.PassUntilShown("$0.99");
  Vendors::ScriptedBilling::Current().PayUnasked("gems1");
  stage.Await(showing);
  EXPECT_EQ(bought, std::vector<std::string>{"gems1"});
}

}  // namespace
}  // namespace Gavelon
