#include "game/store/screens/StoreScenes.h"

#include "game/core/constants/SceneNameConstants.h"
#include "game/store/screens/BuyBestHCView.h"
#include "game/store/screens/StoreBasicPopupUI.h"

namespace Gavelon {

void RegisterStoreScenes(Scenes& scenes) {
  scenes.Register(SceneNameConstants::PopupStoreSuccess, BuildStoreSuccessPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupStoreFail, BuildStoreFailPopup, Layer::Popup);
  scenes.Register(SceneNameConstants::PopupBuyCurrencyPack, BuildBuyCurrencyPackPopup, Layer::Popup);
}

}  // namespace Gavelon
