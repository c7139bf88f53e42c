#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/core/popups/screens/BuyCurrencyPopup.h"
#include "game/store/screens/BuyBestHCView.h"
#include "game/store/screens/StoreBasicPopupUI.h"
#include "game/store/screens/StoreDetailUI.h"
#include "game/store/screens/StoreUI.h"

namespace Gavelon {

void RegisterStoreScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::StoreUI, BuildStore, Layer::Panel);
  scenes.Register(SceneNameConstants::PopupStoreRewardDetails, BuildStoreRewardDetailsPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupStoreSuccess, BuildStoreSuccessPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupStoreFail, BuildStoreFailPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupBuyCurrencyPack, BuildBuyCurrencyPackPopup, Layer::Popup);
  // For testers: the quick-buy with fixed numbers.
  scenes.Register(SceneNameConstants::TestBuyHC,
                  [](Object&) { ShowBestOfferPopup(10, 200, CurrencyAmounts::HardCurrencyString); });
}

}  // namespace Gavelon
