#include "game/lobby/screens/SubScreens.h"

#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/lobby/LobbySignals.h"
#include "game/lobby/LobbyAnalytics.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/lobby/tutorial/screens/LobbyOnboardingController.h"

namespace Gavelon {

template <class Signal>
static void Dispatch() {
  GameServices::GetService<SignalDispatcher>().Dispatch<Signal>();
}

static constexpr char PawnShopGroup[] = "PawnShop";

static const char* PawnShopLogic() {
  return LobbyController::GetInstance()->onboardingController->IsPawnShopOnboarding()
             ? SceneNameConstants::PawnShopControllerOffline
             : SceneNameConstants::PawnShopController;
}

static void OnOpenPawnShop() {
  Dispatch<OnLobbyPawnShopGainFocus>();
  LogAccessWithPawnShop(*LobbyController::GetInstance(), "screen_pawn");
}

std::vector<SubScreen> LobbySubScreens() {
  return {
      {.Scene = SceneNameConstants::PawnShopLobby,
       .Button = "PawnShop",
       .ClosesMainView = true,
       .OpenedBefore = PawnShopLogic,
       .GroupToClose = PawnShopGroup,
       .Opened = OnOpenPawnShop,
       .Closed = Dispatch<OnLobbyPawnShopLoseFocus>,
       .ScreenName = ScreenAnalyticConstants::PawnShopScreen},
      {.Scene = SceneNameConstants::PawnShopUI, .Group = PawnShopGroup},
      {.Scene = SceneNameConstants::InventoryScene, .Group = PawnShopGroup},
      {.Scene = SceneNameConstants::PawnShopRoletteUI, .Group = PawnShopGroup},
      {.Scene = SceneNameConstants::PawnShopController, .Group = PawnShopGroup},  // last: the others use it
      {.Scene = SceneNameConstants::PawnShopControllerOffline, .Group = PawnShopGroup},
      {.Scene = SceneNameConstants::ProgressionUI,
       .Button = "Play",
       .Opened = Dispatch<OnOpenCitySelect>,
       .ScreenName = ScreenAnalyticConstants::ProgressionScreen},
      {.Scene = SceneNameConstants::EventsSelectionUI, .Button = "Events", .ClosesMainView = true},
      {.Scene = SceneNameConstants::LeagueInfo},
      {.Scene = SceneNameConstants::MilestonesScreen,
       .Button = "Milestones",
       .ClosesMainView = true,
       .ScreenName = ScreenAnalyticConstants::MilestonesScreen},
      {.Scene = SceneNameConstants::StoreUI,
       .Button = "Store",
       .ClosesMainView = true,
       .ScreenName = ScreenAnalyticConstants::StoreScreen,
       .AccessEvent = "screen_store"},
      {.Scene = SceneNameConstants::CharScreenUI,
       .Button = "Characters",
       .ClosesMainView = true,
       .Opened = Dispatch<OnLobbyCharacterUIGainFocus>,
       .Closed = Dispatch<OnLobbyCharacterUILoseFocus>,
       .ScreenName = ScreenAnalyticConstants::CharacterScreen,
       .AccessEvent = "screen_bidders"},
      {.Scene = SceneNameConstants::AvatarCustomizationScene, .Button = "EditAvatar"},
      {.Scene = SceneNameConstants::CatalogUI,
       .Button = "Catalog",
       .ClosesMainView = true,
       .Opened = Dispatch<OnLobbyCatalogUIGainFocus>,
       .Closed = Dispatch<OnLobbyCatalogUILoseFocus>,
       .ScreenName = ScreenAnalyticConstants::CatalogScreen,
       .AccessEvent = "screen_catalog"},
  };
}

}  // namespace Gavelon
