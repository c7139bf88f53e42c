#pragma once

#include "game/core/screens/RarityBadge.h"
#include "game/pawnshop/shop/PawnShopRecords.h"
#include "game/pawnshop/shop/screens/ProfitBadge.h"

namespace Gavelon {

// The card of a stack that a customer wants: what it is, its list price, and the profit of the offer.
class TabletItem final : public Component {
 public:
  Ref<Label> itemName;
  Ref<Label> itemPrice;
  Ref<Label> amount;
  Ref<RarityBadge> itemRarity;
  Ref<ProfitBadge> offerBadge;
  Ref<Image> itemImage;
  Ref<Box> frame;

  void SetItem(const SellTimerStatus& stack);
};

TabletItem& AddTabletItem(WidgetParent parent);

}  // namespace Gavelon
