#include "game/core/screens/PriceButton.h"

#include <gtest/gtest.h>

#include "engine/drawing/Drawings.h"
#include "framework/services/localization/Localization.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

struct PriceButtonTest : testing::Test {
  PriceButtonTest() { Localization::Init(); }

  Testing::Stage stage;
  Stack& tile = AddCard(System<Scenes>().ActiveRoot(), "Tile").Sized(320, 400);
  PriceButton& button = AddPriceButton(tile, "Buy", {PriceKind::Gems, 25});
};

TEST_F(PriceButtonTest, ShowsEachKindOfPrice) {
  const struct {
    Price price;
    std::string icon, text;
  } cases[] = {
      {{PriceKind::Free}, "", "Free"},
      {Price::FromConfig("softCurrency", 1250000), "softcurrency", "1250000"},
      {Price::FromConfig("hardCurrency", 30), "hardcurrency", "30"},
      {Price::FromConfig("energy", 2), "energy", "2"},
      {Price::FromConfig("ads", 7), "video", "Watch"},
      {{PriceKind::Video, 3}, "video", "3"},
      {Price::FromConfig("iap", 5, "$4.99"), "", "$4.99"},
      {Price::FromConfig("shells", 9, "$1"), "", ""},
  };
  const Drawings drawings;
  for (const auto& [price, icon, text] : cases) {
    button.SetPrice(price);
    const PicturePtr picture = button.label->Icon->Style.picture;
    EXPECT_EQ(picture ? picture->Key : "", icon);
    EXPECT_TRUE(!picture || drawings.Knows(icon)) << icon;
    EXPECT_EQ(stage.TextOf("Buy"), text);
  }
  Localization::SetCurrentLanguage("ru");
  EXPECT_EQ(stage.TextOf("Buy"), "") << "it was free once";
}

TEST_F(PriceButtonTest, ItsIconTurnsGreyWithIt) {
  for (const bool isEnabled : {false, true}) {
    tile.Interactable = isEnabled;
    EXPECT_TRUE(stage.Has("25"));
    EXPECT_EQ(button.label->Icon->Style.greyness, isEnabled ? 0 : 1);
  }
}

TEST_F(PriceButtonTest, WhileItWaitsItShowsASpinnerAndIgnoresTaps) {
  int clicks = 0;
  button.Clicked.Listen(button, [&] { ++clicks; });
  stage.Pass(0.3);
  {
    const auto waiting = button.ShowWaiting();
    {
      const auto second = button.ShowWaiting();
    }
    stage.Tap("Buy");
    EXPECT_EQ(clicks, 0);
    EXPECT_TRUE(stage.Find("Buy/Spinner"));
    EXPECT_FALSE(stage.Has("25"));
  }
  stage.Tap("Buy");
  EXPECT_EQ(clicks, 1);
  EXPECT_FALSE(stage.Find("Buy/Spinner"));
  EXPECT_TRUE(stage.Has("25"));

  const auto outlivesIt = button.ShowWaiting();
  tile.GetObject().Destroy();
  stage.Pass(0.1);
}

}  // namespace
}  // namespace Gavelon
