#include "game/services.h"

#include <memory>
#include <utility>

#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/config.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/analytics/MemoryAnalytics.h"
#include "game/core/analytics/VirtualOffersAndTransactionsAnalytics.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/audio/AudioSettingsService.h"
#include "game/core/audio/BgmManager.h"
#include "game/core/config/ConfigDownloader.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/facebook/FacebookClient.h"
#include "game/core/items/InventoryModel.h"
#include "game/core/items/ItemPriceCalculator.h"
#include "game/core/photos/PhotoDownloader.h"
#include "game/core/popups/screens/PopupWait.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/core/router/RouterService.h"
#include "game/database.h"
#include "game/onboarding/OnboardingDAO.h"

namespace Gavelon {

// Creates an Implementation and registers it as Service.
template <class Service, class Implementation = Service, class... Arguments>
static Implementation& Add(Arguments&&... arguments) {
  return GameServices::RegisterService<Service>(
      std::make_unique<Implementation>(std::forward<Arguments>(arguments)...));
}

void RegisterServices(SignalDispatcher& dispatcher) {
  GameServices::RegisterService<SQLDatabase>(OpenClientDatabase());
  Add<AudioSettingsService>().Init();
  auto& board = Add<SignalBoard>();
  auto& client = Add<GameApiClient>();
  Add<PlayerProfile>(client, dispatcher);
  Add<FacebookClient>(dispatcher);
  RegisterConfigRepositories();
  Add<IInventoryModel, InventoryModel>(client, dispatcher);
  auto& balances = Add<CurrencyModel>(client, dispatcher);
  Add<ConfigDownloader>(client);
  Add<ItemPriceCalculator>();
  Add<VirtualOffersAndTransactionsAnalytics>();
  Add<PhotoDownloader>();
  Add<AnalyticsService>(balances);
  Add<RouterService>(dispatcher);
  Add<PopupWaitController>(board);
  Add<OnboardingDAO>();
  Add<BgmManager>();
  Add<MemoryAnalytics>(dispatcher);
}

}  // namespace Gavelon
