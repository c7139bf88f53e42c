#pragma once

#include "engine/ui/Widgets.h"
#include "game/core/screens/PriceButton.h"
#include "game/store/StoreItemConfig.h"

namespace Gavelon {

// An offer on the store's page or in the quick-buy. Its card is named by the offer's id.
//
//   StoreItemUI& tile = AddOfferTile(grid, offer);
//   tile.purchaseButton->Clicked.Listen(tile, [this, &tile] { Buy(tile); });
//   tile.SetPurchasable(store.CanBuy(offer.Id));
class StoreItemUI final : public Component {
 public:
  StoreItemConfig ItemConfig;
  Ref<PriceButton> purchaseButton;
  Ref<Button> infoButton;  // empty unless the offer holds a chest
  Ref<Widget> maskDisabled;

  void SetPurchasable(bool isPurchasable);  // otherwise it is dimmed, and says that it was bought today
};

// For one reward: its picture, its amount and the price. It fills its parent, or the cell of a grid.
StoreItemUI& AddOfferTile(WidgetParent parent, const StoreItemConfig& offer);

// What every card has below its rewards: see StoreBundleUI.h for one with several.
StoreItemUI& AddOfferButtons(Stack& card, const StoreItemConfig& offer);

}  // namespace Gavelon
