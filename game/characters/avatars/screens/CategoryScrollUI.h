#pragma once

#include <string_view>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/characters/avatars/AvatarDocument.h"

namespace Gavelon {

// The row of icons from which the player chooses a slot of the avatar. The chosen one rests in the middle.
class CategoryScrollUI final : public Component {
 public:
  Ref<SnapList> snap;

  Event<AvatarSlotCategory> CategoryChanged;  // when the row has come to rest on another slot

  void AddCategory(AvatarSlotCategory category, std::string_view pictureKey);
  void StartAt(AvatarSlotCategory category);

  void Started() override;

 private:
  struct CategoryButton {
    AvatarSlotCategory slotCategory;
    Ref<Button> button;
  };

  void OnSnapped(int index);
  void ArrangeButtons();

  std::vector<CategoryButton> buttons;
  int current = 0;
};

CategoryScrollUI& AddCategoryScroll(WidgetParent parent, float height);

}  // namespace Gavelon
