#include <gtest/gtest.h>

#include "game/store/screens/StoreBasicPopupUI.h"
#include "testing/GameStage.h"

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

}  // namespace
}  // namespace Gavelon
