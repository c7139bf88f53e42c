#pragma once

#include <string>

#include "engine/ui/Widgets.h"
#include "game/characters/avatars/AvatarDocument.h"
#include "game/characters/avatars/screens/CategorySlotItem.h"

namespace Gavelon {

// The items of one slot of the avatar, as a grid of cards. At most one of them is selected: the one that is worn.
class CategoryAreaUI final : public Component {
 public:
  Ref<ScrollView> contentArea;

  Event<CategorySlotItem&> OnItemClicked;
  Event<CategorySlotItem&> OnBuyClicked;

  void ShowCategory(AvatarSlotCategory category, std::string equippedPart);
  // Deselects the previous card. Null selects none.
  void Select(CategorySlotItem* card);

 private:
  Task<> LoadCategoryItems(AvatarSlotCategory category, std::string equippedPart);
  void AddItem(Stack& grid, const AvatarItem& item, bool isEquipped);

  Task<> loading;
  Ref<CategorySlotItem> currentSelectedSlotItem;
};

CategoryAreaUI& AddCategoryArea(WidgetParent parent);

}  // namespace Gavelon
