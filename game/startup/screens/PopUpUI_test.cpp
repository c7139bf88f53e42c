#include "game/startup/screens/PopUpUI.h"

#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/router/RouterService.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class PopUpUITest : public testing::Test {
 protected:
  void ExpectOnlyPopup(std::string_view text) {
    stage.Pass(1);
    EXPECT_TRUE(stage.Has(text));
    EXPECT_EQ(System<Scenes>().FindAll<BasicPopup>().size(), 1u);
  }

  Testing::GameStage stage;
};

TEST_F(PopUpUITest, TheFirstErrorStaysUntilMaintenanceOrAnUpdateReplacesIt) {
  OpenConnectionErrorPopup("First - ");
  OpenConnectionErrorPopup("Second - ");
  ExpectOnlyPopup("First - ");

  OpenServerMaintenancePopup();
  OpenConnectionErrorPopup("Third - ");
  ExpectOnlyPopup("We're doing maintenance.");
  OpenRequiredUpdatePopup();
  ExpectOnlyPopup("This version is too old");
}

TEST_F(PopUpUITest, AnErrorOfTheSameFrameDoesNotSwallowTheMaintenance) {
  stage.GetService<SignalDispatcher>().Dispatch<ServerMaintenanceSignal>();
  OpenConnectionErrorPopup("Cod.0002 - ");
  ExpectOnlyPopup("We're doing maintenance.");
}

TEST_F(PopUpUITest, AnErrorStaysOverAPopupThatOpensLater) {
  System<Scenes>().Register("Offer", [](Object& root) { AddPopup(root, "Offer"); }, Layer::Popup);
  OpenConnectionErrorPopup("Cod.0002 - ");
  System<Scenes>().LoadAdditive("Offer");
  stage.Pass(1);
  stage.Tap("Ok");
  stage.Pass(1);
  EXPECT_FALSE(stage.Has("Cod.0002 - "));
}

}  // namespace
}  // namespace Gavelon
