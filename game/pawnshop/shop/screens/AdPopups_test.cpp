#include <gtest/gtest.h>

#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

TEST(AdPopups, TheHurryTellsItsSecondsAndInTheTutorialOnlyItsButtonClosesIt) {
  Testing::GameStage stage;
  int closings = 0;
  auto& signals = stage.GetService<SignalDispatcher>();
  const Subscription listening = signals.AddListener<OnPawnShopHurryPopupDemissSignal>([&] { ++closings; });

  for (const bool isTutorial : {false, true}) {
    closings = 0;
    const auto showing =
        ShowPopup(SceneNameConstants::PopupHurryAdConfirmation,
                  OnHurryConfirmationOpenedSignal{
                      .TextLocale = "Pawnshop2Ad4", .DiscountedTime = 300, .IsOnboarding = isTutorial});
    stage.PassUntilShown("Customers arrive 300 s sooner");
    stage.PressBack();
    stage.Pass(1);
    EXPECT_EQ(closings, isTutorial ? 0 : 1);
    if (isTutorial) stage.Tap("Ok");
    stage.Await(showing);
    EXPECT_EQ(closings, 1);
  }
}

}  // namespace
}  // namespace Gavelon
