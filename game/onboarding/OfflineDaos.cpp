#include "game/onboarding/OfflineDaos.h"

#include "framework/core/signals/GameServices.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/ItemPriceCalculator.h"
#include "game/onboarding/OfflineConfig.h"

namespace Gavelon {

void SwitchToOfflineDaos() {
  GameServices::GetService<CurrencyModel>().SwitchToOfflineDao();
  GameServices::GetService<ItemPriceCalculator>().SwitchToOfflineDao(
      [](std::string_view itemId, ItemQualityState state) { return TutorialPrices().GetItemPrice(itemId, state); });
}

void SwitchToOnlineDaos() {
  GameServices::GetService<CurrencyModel>().SwitchToOnlineDao();
  GameServices::GetService<ItemPriceCalculator>().SwitchToOnlineDao();
}

}  // namespace Gavelon
