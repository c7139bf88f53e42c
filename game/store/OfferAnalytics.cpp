#include "game/store/OfferAnalytics.h"

#include "framework/core/signals/GameServices.h"
#include "game/core/constants/AnalyticsConstants.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"

namespace Gavelon {

// The last part of a product id such as "com.maker.game.gems1".
static std::string GetOfferId(const StoreItemConfig& offer) {
  const std::string id = offer.Id.substr(offer.Id.rfind('.') + 1);
  return offer.Type == StoreTypes::DAILY ? "daily-" + id : id;
}

void LogOfferView(const StoreItemConfig& offer, DateTime end, DateTime now) {
  VirtualOffer view{
      .Location = ScreenAnalyticConstants::StoreScreen,
      .OfferId = GetOfferId(offer),
      .OfferType = offer.PriceType,
      .CurrencyType = {},
      .CurrencyValue = {},
      .ProductId = offer.Id,
      .OfferPrice = offer.PriceType == StorePriceTypes::IAP ? offer.IapPrice : std::to_string(offer.Price),
      .EndsIn = end == DateTime::Maximum() ? 0 : static_cast<int>((end - now).TotalSeconds())};
  for (const RewardConfig& reward : offer.Rewards) {
    view.CurrencyType.push_back(reward.rewardType == RewardTypes::CURRENCY ? reward.rewardId : reward.rewardType);
    view.CurrencyValue.push_back(reward.amount);
  }
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualOffer(view);
}

}  // namespace Gavelon
