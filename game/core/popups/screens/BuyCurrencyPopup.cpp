#include "game/core/popups/screens/BuyCurrencyPopup.h"

#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

Task<> ShowBestOfferPopup(int currentCurrency, int desiredAmount, std::string currencyType) {
  const RewardConfig missing{std::move(currencyType), RewardTypes::CURRENCY, desiredAmount - currentCurrency};
  co_await ShowPopup(SceneNameConstants::PopupBuyCurrencyPack, Shortfall{missing});
}

}  // namespace Gavelon
