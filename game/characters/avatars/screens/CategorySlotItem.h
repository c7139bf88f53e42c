#pragma once

#include "engine/ui/Widgets.h"
#include "game/characters/avatars/AvatarItem.h"
#include "game/core/screens/PriceButton.h"

namespace Gavelon {

// Four in a row.
inline constexpr Vector2 AvatarCardSize{232, 212};

// The card of an avatar item: its picture, with the price of one that is for sale, or a padlock. While the item is
// tried on, the price is a button, and the padlock gives way to the picture.
class CategorySlotItem final : public Component {
 public:
  explicit CategorySlotItem(AvatarItem shown) : item(std::move(shown)) {}

  Ref<Button> selectButton;
  Ref<Image> itemImage;
  Ref<IconLabel> itemPrice;
  Ref<PriceButton> buyButton;
  Ref<Image> padlock;
  Ref<Label> unlockText;

  Event<> OnButtonClicked;
  Event<> OnBuyClicked;

  const AvatarItem& Item() const { return item; }
  bool IsSelected() const { return isSelected; }
  bool IsShowingDetails() const { return isShowingDetails; }

  void SetSelected(bool selected);
  void SetShowingDetails(bool shows);  // an owned item has none
  void SetOwned();

  void Started() override;

 private:
  void Refresh();

  AvatarItem item;
  bool isSelected = false;
  bool isShowingDetails = false;
};

CategorySlotItem& AddCategorySlotItem(WidgetParent grid, const AvatarItem& item);

}  // namespace Gavelon
