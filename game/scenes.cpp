#include "game/scenes.h"

#include "engine/core/Runtime.h"
#include "game/auction/hud/screens/HudScenes.h"
#include "game/auction/inspect/screens/InspectScenes.h"
#include "game/auction/lots/screens/LotScenes.h"
#include "game/auction/match/screens/MatchScenes.h"
#include "game/auction/results/screens/ResultsScenes.h"
#include "game/characters/avatars/screens/AvatarScenes.h"
#include "game/characters/powers/screens/PowerScenes.h"
#include "game/characters/roster/screens/CharacterScenes.h"
#include "game/consent/screens/ConsentScenes.h"
#include "game/core/popups/screens/PopupScenes.h"
#include "game/lobby/news/screens/NewsScenes.h"
#include "game/lobby/screens/LobbyScenes.h"
#include "game/onboarding/screens/OnboardingScenes.h"
#include "game/pawnshop/catalog/screens/CatalogScenes.h"
#include "game/pawnshop/energy/screens/EnergyPopup.h"
#include "game/pawnshop/haul/screens/HaulScenes.h"
#include "game/pawnshop/shop/screens/PawnShopScenes.h"
#include "game/progression/cities/screens/CityScenes.h"
#include "game/progression/events/screens/EventScenes.h"
#include "game/progression/gacha/screens/GachaScenes.h"
#include "game/progression/gifts/screens/GiftScenes.h"
#include "game/progression/league/screens/LeagueScenes.h"
#include "game/progression/milestones/screens/MilestoneScenes.h"
#include "game/qa/screens/QAPanelsTool.h"
#include "game/settings/screens/SettingsScenes.h"
#include "game/startup/screens/StartupScenes.h"
#include "game/store/screens/StoreScenes.h"

namespace Gavelon {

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
  RegisterEnergyScenes(scenes);
  RegisterGachaScenes(scenes);
  RegisterMatchScenes(scenes);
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
