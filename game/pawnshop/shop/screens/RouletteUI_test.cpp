#include "game/pawnshop/shop/screens/RouletteUI.h"

#include <gtest/gtest.h>

#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/pawnshop/shop/TestPawnShop.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Lines = TestPawnShop::Lines;

class WheelTest : public testing::Test {
 protected:
  WheelTest() {
    stage.LoadConfiguration();
    SetBalances(5, 4);
    shop = &TestPawnShop::Register();
    timer = shop->AddCustomer("item102", 90, "customer02", 5);  // the list price is 100
  }

  void SetBalances(int energy, int gems) {
    stage.ChangePlayer([=](auto& player) { player.currencies = {.hardCurrency = gems, .energy = energy}; });
    stage.GetService<CurrencyModel>().InvalidateCache();
  }
  void Open() {
    stage.Open(SceneNameConstants::PawnShopLobby);
    stage.Pass(1.5);
    stage.Tap("Customer");
    stage.Pass(0.6);
    stage.Tap("Haggle");
    stage.Pass(0.6);
    shop->Take();
  }
  void SpinTo(int offer, const char* button) {
    shop->NextOffer = offer;
    stage.Tap(button);
    stage.Pass(6.6);
  }
  Lines Sectors() const {
    Lines sectors;
    for (const auto& sector : System<Scenes>().FindFirst<RouletteUI>()->sectors)
      sectors.push_back(sector.value->Text() + " " + sector.profit->text->Text());
    return sectors;
  }
  bool IsOpen() const { return System<Scenes>().IsLoaded(SceneNameConstants::PawnShopRoletteUI); }

  Testing::GameStage stage;
  TestPawnShop* shop = nullptr;
  std::string timer;
};

TEST_F(WheelTest, StopsOnTheOfferOfTheServer) {
  Open();
  EXPECT_EQ(Sectors(), Lines({"$110 +10%", "$121 +21%", "$130 +30%", "$140 +40%"}));
  SpinTo(120, "Spin");
  EXPECT_EQ(Sectors(), Lines({"$110 +10%", "$120 +20%", "$130 +30%", "$140 +40%"}));
  EXPECT_EQ(stage.Find("Wheel")->GetObject().Rotation, 1935);
  EXPECT_TRUE(stage.TextOf("Speech").contains("$120")) << "the customer names the new offer";

  EXPECT_FALSE(stage.Find("Spin")) << "the second spin costs gems";
  EXPECT_TRUE(stage.CanTap("Accept"));
  EXPECT_FALSE(stage.CanTap("SpinHc")) << "the player may have kept tapping while the wheel turned";
  stage.Pass(1);
  SpinTo(140, "SpinHc");
  EXPECT_EQ(stage.Find("Wheel")->GetObject().Rotation, 5 * 360 + 3 * 90 + 45);
  EXPECT_EQ(shop->Take(), Lines({"spin " + timer, "spin " + timer}));

  stage.Tap("Panel/Close");
  stage.Pass(1);
  EXPECT_EQ(stage.TextOf("Item/Profit"), "+40%") << "the card follows the offer";
}

TEST_F(WheelTest, TheBackKeyClosesItBeforeTheFirstSpinAndSellsAfterIt) {
  Open();
  stage.PressBack();
  stage.Pass(0.6);
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(shop->Take(), Lines());

  stage.Tap("Haggle");
  stage.Pass(0.6);
  stage.Tap("Spin");
  stage.PressBack();
  stage.Pass(1);
  EXPECT_TRUE(IsOpen()) << "not while the wheel spins";
  stage.Pass(6);
  stage.PressBack();
  stage.Pass(0.6);
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(shop->Take(), Lines({"spin " + timer, "sell " + timer, "reload"}));
}

TEST_F(WheelTest, OnlySpinsThatThePlayerCanPayForAreOffered) {
  SetBalances(4, 3);
  Open();
  EXPECT_FALSE(stage.Find("Spin")->IsInteractable());
  SetBalances(5, 3);  // as when the player buys energy in the top bar
  stage.Pass(0.6);
  SpinTo(110, "Spin");
  EXPECT_FALSE(stage.Find("SpinHc")->IsInteractable());
}

TEST_F(WheelTest, AFailedSpinLeavesAWayOn) {
  Open();
  shop->Fails = true;
  stage.ExpectLog("could not complete renew offer");
  stage.Tap("Spin");
  stage.Pass(0.5);
  EXPECT_TRUE(stage.Find("Spin")->IsInteractable());
  EXPECT_EQ(stage.Get<Animator>("Pointer").State(), "Rest");
  stage.PressBack();
  stage.Pass(0.6);
  EXPECT_FALSE(IsOpen());
}

}  // namespace
}  // namespace Gavelon
