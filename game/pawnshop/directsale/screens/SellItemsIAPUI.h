#pragma once

#include "engine/ui/Widgets.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/AnimatedUICounter.h"
#include "game/core/screens/PriceButton.h"
#include "game/pawnshop/directsale/DirectSaleBatch.h"
#include "game/store/StoreItemConfig.h"

namespace Gavelon {

// The popup of the direct sale. It shows what would be sold, its value, and the higher sum that the player gets. It can
// be closed at any time: the DirectSaleModel finishes what has begun.
class SellItemsIAPUI final : public BasicPopup {
 public:
  Ref<Stack> items;
  Ref<AnimatedUICounter> totalValueTxt;
  Ref<AnimatedUICounter> totalProfitTxt;
  Ref<Label> descriptionTxt;
  Ref<PriceButton> purchaseButton;

  void Started() override;

 private:
  Task<> Init();
  void ShowBatch();
  void SetPrice(const StoreItemConfig* offer);
  void LogOffer(const StoreItemConfig& offer) const;
  Task<> Buy();

  DirectSaleBatch batch;
  bool hasLoggedOffer = false;
};

void BuildSellItemsPopup(Object& root);

}  // namespace Gavelon
