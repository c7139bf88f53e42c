#pragma once

#include "engine/motion/Animator.h"
#include "game/core/screens/PriceButton.h"

namespace Gavelon {

// Offers more slots while the truck is full and a stack has no place on it.
class HaulSlotPurchaseUI final : public Component {
 public:
  Ref<PriceButton> purchaseButton;
  Ref<Animator> animator;

  void Show() { animator->SetTrigger("Show"); }
  void Hide() { animator->SetTrigger("Hide"); }
  void UpdatePriceText(int value) { purchaseButton->SetPrice({PriceKind::Gems, value}); }
};

HaulSlotPurchaseUI& AddHaulSlotPurchase(WidgetParent parent, int slots);

}  // namespace Gavelon
