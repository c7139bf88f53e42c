#pragma once

#include <vector>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/pawnshop/catalog/Catalog.h"

namespace Gavelon {

// The catalog, a sub-screen of the lobby: an album with a tile for each category. A tap slides the tiles aside for the
// category's items. Tiles and items are named by their ids:
//
//   stage.Tap("kitchen");
//   stage.Tap("item101");
class CatalogUI final : public Component {
 public:
  Ref<Animator> animator;  // its triggers: "Item" shows a category, "Back" all of them
  Ref<ScrollView> categoryContentGroup;
  Ref<Label> categoryName;
  Ref<Label> categoryProgress;
  Ref<ScrollView> scrollRect;  // of the open category
  Ref<Button> backButton;

  void Started() override;

 private:
  void InitCategories();
  void OpenCategory(const Category& category);
  void CloseCategory();

  std::vector<Category> categories;
  Subscription backKey;  // while a category is open
};

void BuildCatalogScreen(Object& root);

}  // namespace Gavelon
