#include "game/lobby/LobbyAnalytics.h"

#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/signals/GameServices.h"
#include "game/pawnshop/shop/IPawnShopModel.h"

namespace Gavelon {

Task<> LogAccessWithPawnShop(Ref<Owner>, std::string event) {
  auto& shop = GameServices::GetService<IPawnShopModel>();
  const bool canClaim = co_await shop.HasFinishedTimers();
  const bool canSell = co_await shop.CanSellItems();
  KvAnalytics::Instance().SendEvent(event, {{"can_sell_items", canSell}, {"can_claim_items", canClaim}});
}

}  // namespace Gavelon
