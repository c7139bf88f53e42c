#include "game/onboarding/screens/OnboardingScenes.h"

#include "game/auction/tutorial/screens/OfflineAuctionController.h"
#include "game/characters/powers/screens/PowerIntroduction.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/onboarding/screens/OnboardingHighlightController.h"
#include "game/pawnshop/tutorial/screens/OfflinePawnShopController.h"
#include "game/pawnshop/tutorial/screens/PawnshopOnboardingUI.h"
#include "game/progression/cities/screens/InitNewLevelAnimationController.h"

namespace Gavelon {

void RegisterOnboardingScenes(Scenes& scenes) {
  scenes.Register(OnboardingHighlightController::SceneName, BuildTutorialGuide, Layer::Guide);
  scenes.Register(SceneNameConstants::PawnShopControllerOffline, BuildOfflinePawnShop, Layer::Panel);
  scenes.Register(SceneNameConstants::PopupPawnShopOnboarding, BuildPawnshopOnboarding, Layer::Popup);
  scenes.Register(SceneNameConstants::GameMainOffline, BuildFirstAuction, Layer::Panel);
  scenes.Register(SceneNameConstants::FTUE_PowerBidBoom, BuildBidBoomIntroduction, Layer::Popup);
  scenes.Register(SceneNameConstants::FTUE_PowerCalculator, BuildCalculatorIntroduction, Layer::Popup);
  scenes.Register(InitNewLevelAnimationController::SceneName, BuildUnlockNewCity, Layer::Popup);
}

}  // namespace Gavelon
