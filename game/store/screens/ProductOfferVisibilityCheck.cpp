#include "game/store/screens/ProductOfferVisibilityCheck.h"

#include "engine/core/Waits.h"
#include "framework/core/signals/GameServices.h"
#include "game/store/StoreController.h"

namespace Gavelon {

void ProductOfferVisibilityCheck::Started() {
  Widget& graphic = *GetObject().GetWidget();
  graphic.CullChanged.Listen(*this, [this](bool isCulled) { Follow(isCulled); });
  Follow(graphic.IsCulled());
}

void ProductOfferVisibilityCheck::Follow(bool isCulled) {
  seeing.Stop();
  if (!isCulled) seeing = RegisterView();
}

Task<> ProductOfferVisibilityCheck::RegisterView() {
  co_await Seconds(notificationDisableDelay);
  GameServices::GetService<StoreController>().RegisterProductOfferView(id, endDate);
  DestroyComponent();
}

}  // namespace Gavelon
