#include "game/scenes.h"

#include "engine/core/Runtime.h"
#include "game/auction/phases/screens/MatchScenes.h"
#include "game/pawnshop/energy/screens/EnergyPopup.h"
#include "game/qa/screens/QAPanelsTool.h"

namespace Gavelon {

// Each feature defines its function beside its screens.
void RegisterFirstAuctionScenes(Scenes& scenes);
void RegisterHudScenes(Scenes& scenes);
void RegisterInspectScenes(Scenes& scenes);
void RegisterLotScenes(Scenes& scenes);
void RegisterResultsScenes(Scenes& scenes);
void RegisterAvatarScenes(Scenes& scenes);
void RegisterPowerScenes(Scenes& scenes);
void RegisterCharacterScenes(Scenes& scenes);
void RegisterConsentScenes(Scenes& scenes);
void RegisterPopupScenes(Scenes& scenes);
void RegisterNewsScenes(Scenes& scenes);
void RegisterLobbyScenes(Scenes& scenes);
void RegisterOnboardingScenes(Scenes& scenes);
void RegisterCatalogScenes(Scenes& scenes);
void RegisterHaulScenes(Scenes& scenes);
void RegisterPawnShopScenes(Scenes& scenes);
void RegisterDirectSaleScenes(Scenes& scenes);
void RegisterCounterScenes(Scenes& scenes);
void RegisterPawnShopTutorialScenes(Scenes& scenes);
void RegisterCityScenes(Scenes& scenes);
void RegisterEventScenes(Scenes& scenes);
void RegisterGachaScenes(Scenes& scenes);
void RegisterGiftScenes(Scenes& scenes);
void RegisterLeagueScenes(Scenes& scenes);
void RegisterMilestoneScenes(Scenes& scenes);
void RegisterSettingsScenes(Scenes& scenes);
void RegisterStartupScenes(Scenes& scenes);
void RegisterStoreScenes(Scenes& scenes);

void RegisterScenes() {
  auto& scenes = System<Scenes>();
  RegisterStartupScenes(scenes);  // first: the game begins with the first registered scene
  RegisterPopupScenes(scenes);
  RegisterPowerScenes(scenes);
  RegisterAvatarScenes(scenes);
  RegisterCharacterScenes(scenes);
  RegisterConsentScenes(scenes);
  RegisterLobbyScenes(scenes);
  RegisterLeagueScenes(scenes);
  RegisterPawnShopScenes(scenes);
  RegisterDirectSaleScenes(scenes);
  RegisterCounterScenes(scenes);
  RegisterPawnShopTutorialScenes(scenes);
  RegisterEnergyScenes(scenes);
  RegisterGachaScenes(scenes);
  RegisterMatchScenes(scenes);
  RegisterFirstAuctionScenes(scenes);
  RegisterHudScenes(scenes);
  RegisterCityScenes(scenes);
  RegisterMilestoneScenes(scenes);
  RegisterEventScenes(scenes);
  RegisterGiftScenes(scenes);
  RegisterResultsScenes(scenes);
  RegisterLotScenes(scenes);
  RegisterInspectScenes(scenes);
  RegisterStoreScenes(scenes);
  RegisterCatalogScenes(scenes);
  RegisterHaulScenes(scenes);
  RegisterOnboardingScenes(scenes);
  RegisterSettingsScenes(scenes);
  RegisterQAScenes(scenes);
  RegisterNewsScenes(scenes);
}

}  // namespace Gavelon
