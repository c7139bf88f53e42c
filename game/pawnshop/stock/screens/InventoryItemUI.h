#pragma once

#include "engine/core/Scenes.h"
#include "engine/ui/Widgets.h"
#include "game/core/items/IInventoryModel.h"
#include "game/core/screens/RarityBadge.h"

namespace Gavelon {

// A stack as a card in the colour of its rarity: its value, its pieces, and how long it takes to sell. InventoryGrid
// fills it.
class InventoryItemUI final : public Component {
 public:
  Ref<Button> button;
  Ref<Image> thumbnailImage;
  Ref<RarityBadge> rarityBadge;
  Ref<Label> priceTxt;
  Ref<Label> amountTxt;
  Ref<Label> pawnTimerTxt;
  Ref<Widget> boxImg;  // the frame of a selected card

  void Init(const ItemData& stack);
  void ShowSelected(bool isSelected) { boxImg->GetObject().SetActive(isSelected); }

  // False when the previous tap was less than half a second ago: a nervous finger doesn't undo what it has chosen.
  bool AcceptsTap();

 private:
  double blockedUntil = 0;
};

extern const Template InventoryItemCard;
inline constexpr Vector2 InventoryItemSize{288, 388};

}  // namespace Gavelon
