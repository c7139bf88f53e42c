#include "game/settings/qa/ServerCheats.h"

#include "engine/core/Console.h"
#include "engine/data/Format.h"
#include "engine/data/Random.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/login/IKvLogin.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/router/RouterService.h"
#include "game/pawnshop/shop/IPawnShopModel.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

std::map<std::string, int> ServerCheats::DrawRandomItems(int amount) {
  const auto& items = GameServices::GetService<ItemRepository>().GetAllConfigs();
  std::map<std::string, int> drawn;
  Random random;
  for (int i = 0; i < amount && !items.empty(); ++i) ++drawn[random.Pick(items).Id];
  return drawn;
}

Task<> ServerCheats::ClearMoney() {
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Require();
  LogInfo(Format("ClearMoney {0}", balances->SoftCurrency));
  co_await SubmitMoney(-balances->SoftCurrency);
}

Task<> ServerCheats::RankUp() {
  auto& progression = GameServices::GetService<MilestoneProgressionModel>();
  const auto rank = static_cast<std::size_t>(co_await progression.GetCurrentRank());
  const auto milestones = co_await progression.GetMilestones();
  if (rank < milestones->size()) co_await SubmitTrophies((*milestones)[rank].TrophiesToNextRank);
}

Task<> ServerCheats::ForcePawnShopRequestError() {
  return GameServices::GetService<IPawnShopModel>().PawnItems(
      {{.Id = "NonExistingItemId", .Quantity = -1, .State = ItemQualityState::WORN}});
}

static Providers CurrentProvider(const IKvLogin& login) {
  if (login.IsLoggedInto(Providers::Apple)) return Providers::Apple;
  return login.IsLoggedIntoSocial() ? Providers::Facebook : Providers::Backend;
}

Task<> ServerCheats::LogoutFromBackend() {
  IKvLogin& login = KvApp::Login();
  co_await login.Logout(CurrentProvider(login));
  GameServices::GetService<AvatarController>().DeleteCachedFiles();
  GameServices::GetService<RouterService>().OpenRouter(RoutingSource::DebugTool);
}

}  // namespace Gavelon
