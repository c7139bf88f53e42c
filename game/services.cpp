#include "game/services.h"

#include <memory>
#include <utility>

#include "framework/core/persistence/SQLDatabase.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/ads/AdsService.h"
#include "game/ads/VideoRewards.h"
#include "game/auction/match/MatchAnalytics.h"
#include "game/auction/room/AuctionConnectionService.h"
#include "game/auction/room/MatchMakingClient.h"
#include "game/characters/avatars/AvatarPhotoBoothView.h"
#include "game/characters/powers/PowerModel.h"
#include "game/characters/powers/PowerPurchaseController.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/config.h"
#include "game/core/analytics/AnalyticsService.h"
#include "game/core/analytics/MemoryAnalytics.h"
#include "game/core/api/Endpoints.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/audio/AudioSettingsService.h"
#include "game/core/audio/BgmManager.h"
#include "game/core/config/ConfigDownloader.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"
#include "game/core/facebook/FacebookClient.h"
#include "game/core/items/InventoryModel.h"
#include "game/core/items/ItemPriceCalculator.h"
#include "game/core/photos/PhotoDownloader.h"
#include "game/core/popups/screens/PopupWait.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/core/router/RouterService.h"
#include "game/lobby/news/SurveyService.h"
#include "game/notifications/LocalNotificationController.h"
#include "game/notifications/PawnShopNotification.h"
#include "game/notifications/ProgressionNotification.h"
#include "game/notifications/RankingNotifications.h"
#include "game/notifications/RetentionDaysNotification.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/pawnshop/catalog/CatalogModel.h"
#include "game/pawnshop/directsale/DirectSaleModel.h"
#include "game/pawnshop/energy/EnergyModel.h"
#include "game/pawnshop/haul/HaulController.h"
#include "game/pawnshop/shop/PawnShopModel.h"
#include "game/progression/Career.h"
#include "game/progression/cities/CityProgressionModel.h"
#include "game/progression/events/EventModel.h"
#include "game/progression/gacha/GachaController.h"
#include "game/progression/gifts/GiftsModel.h"
#include "game/progression/league/LeagueController.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/settings/RatingController.h"
#include "game/startup/LastGameUser.h"
#include "game/store/StoreController.h"

namespace Gavelon {

// Creates an Implementation and registers it as Service.
template <class Service, class Implementation = Service, class... Arguments>
static Implementation& Add(Arguments&&... arguments) {
  return GameServices::RegisterService<Service>(
      std::make_unique<Implementation>(std::forward<Arguments>(arguments)...));
}

template <class Repository>
static const Repository& Records() {
  return GameServices::GetService<Repository>();
}

template <class Provider, class... Arguments>
static void AddNotifications(Arguments&&... arguments) {
  GameServices::GetService<LocalNotificationController>().RegisterNotificationProvider(
      Add<Provider>(std::forward<Arguments>(arguments)...));
}

void RegisterServices(SignalDispatcher& dispatcher) {
  auto& database = GameServices::GetService<SQLDatabase>();
  Add<AudioSettingsService>().Init();
  auto& board = Add<SignalBoard>();
  auto& client = Add<GameApiClient>();
  auto& profile = Add<PlayerProfile>(client, dispatcher);
  Add<LastGameUser>(dispatcher);
  Add<FacebookClient>(dispatcher);
  Add<MatchMakingClient>();
  RegisterConfigRepositories();
  auto& inventory = Add<IInventoryModel, InventoryModel>(client, dispatcher);
  auto& balances = Add<CurrencyModel>(client, dispatcher);
  Add<ConfigDownloader>(client);
  Add<ItemPriceCalculator>();
  Add<VirtualOffersAndTransactionsAnalytics>();
  auto& pawnShop = Add<PawnShopModel>(client, balances, inventory, database, dispatcher);
  GameServices::RegisterService<IPawnShopModel>(pawnShop);
  Add<AuctionConnectionService>(dispatcher);
  Add<PhotoDownloader>();
  auto& milestones = Add<MilestoneProgressionModel>(balances, Records<MilestoneRepository>(), dispatcher, database);
  auto& cities = Add<CityProgressionModel>(balances, Records<CityRepository>(), Records<MilestoneRepository>());
  Add<AnalyticsService>(balances, CareerOf);
  Add<MatchAnalytics>();
  Add<SurveyService>(milestones);
  Add<RouterService>(dispatcher);
  auto& events = Add<EventModel>(balances, Records<EventsRepository>());
  Add<GiftsModel>(client);
  Add<CatalogModel>(client, cities, events);
  Add<GachaController>(client, balances, Records<GachaRepository>(), dispatcher);
  auto& store = Add<StoreController>(client, balances, Records<StoreRepository>(), database, dispatcher);
  Add<DirectSaleModel>(client, balances, store, database, dispatcher);
  Add<PopupWaitController>(board);
  Add<RatingController>();
  Add<HaulController>(client, inventory, balances, Records<HaulRepository>());
  auto& powers = Add<PowerModel>(balances, Records<PowerRepository>());
  Add<PowerPurchaseController>(powers, balances);
  Add<EnergyModel>(balances);
  auto& avatars = Add<AvatarController>(client, balances, dispatcher);
  Add<AvatarPhotoBoothView>(avatars);
  Add<OnboardingDAO>();
  auto& leagues = Add<LeagueController>(client, balances, Records<MilestoneRepository>());
  Add<CharacterModel>(client, profile, balances, Records<CharacterRepository>(), dispatcher);
  Add<BgmManager>();
  Add<LocalNotificationController>();
  AddNotifications<RetentionDaysNotification>();
  AddNotifications<PawnShopNotification>(pawnShop, database);
  AddNotifications<ProgressionNotification>(milestones);
  AddNotifications<RankingNotifications>(leagues, dispatcher);
  Add<ConnectionHandler>().ConnectToServer(Endpoints::GetLobbyEndpoint());
  InitAdsService(dispatcher);
  Add<VideoRewards>(client, balances);
  Add<MemoryAnalytics>(dispatcher);
}

}  // namespace Gavelon
