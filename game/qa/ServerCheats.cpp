/*
 * Prepares what each cheat needs from the game's models and passes it on to a submission or a
 * service. The cheats for money and rank first await the current state, and work out from it what
 * to submit. The random items come from the loaded item configuration, and the logout goes through
 * the login, the avatar cache and the router in turn.
 */
#include "game/qa/ServerCheats.h"

#include <algorithm>
#include <random>

#include "engine/core/Console.h"
#include "engine/data/Format.h"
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

// Draws how often each kind comes up, not item by item, so that a huge amount takes no longer than a small one.
std::map<std::string, int> ServerCheats::DrawRandomItems(int amount) {
  const auto& items = GameServices::GetService<ItemRepository>().GetAllConfigs();
  std::map<std::string, int> drawn;
  std::mt19937_64 generator(std::random_device{}());
  // A negative amount counts as zero, as the distribution needs a number of trials that isn't
  // negative.
  std::int64_t left = std::max(amount, 0);
  auto kinds = static_cast<double>(items.size());
  for (const ItemConfig& item : items) {
    // Each kind takes its share of what is left. With 50 items and three kinds, the chances are
    // 1/3, 1/2 and 1: draws of 18 and 15 leave 17, which the last kind takes whole. So the counts
    // add up to the amount.
    const std::int64_t count = std::binomial_distribution(left, 1 / kinds--)(generator);
    if (count > 0) drawn[item.Id] += static_cast<int>(count);
    left -= count;
  }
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
  // The rank serves as an index into the milestones. With five of them, rank 4 reads the last one,
  // and rank 5 submits nothing.
  if (rank < milestones->size()) co_await SubmitTrophies((*milestones)[rank].TrophiesToNextRank);
}

Task<> ServerCheats::ForcePawnShopRequestError() {
  // Neither the id nor the quantity fits a real item, so that the request is refused.
  return GameServices::GetService<IPawnShopModel>().PawnItems(
      {{.Id = "NonExistingItemId", .Quantity = -1, .State = ItemQualityState::WORN}});
}

// Apple is asked for first, because any other social login is taken for Facebook. Without one, it
// is the game's own login.
static Providers CurrentProvider(const IKvLogin& login) {
  if (login.IsLoggedInto(Providers::Apple)) return Providers::Apple;
  return login.IsLoggedIntoSocial() ? Providers::Facebook : Providers::Backend;
}

Task<> ServerCheats::LogoutFromBackend() {
  IKvLogin& login = KvApp::Login();
  // The provider is determined while the player is still logged in. The cached files go and the
  // router opens only after the logout has finished.
  co_await login.Logout(CurrentProvider(login));
  GameServices::GetService<AvatarController>().DeleteCachedFiles();
  GameServices::GetService<RouterService>().OpenRouter(RoutingSource::DebugTool);
}

}  // namespace Gavelon
