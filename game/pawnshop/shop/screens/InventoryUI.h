#pragma once

#include "game/core/popups/screens/BasicPopup.h"
#include "game/pawnshop/shop/screens/PawnShopUI.h"
#include "game/pawnshop/stock/screens/InventoryGrid.h"

namespace Gavelon {

// The picker: the player's stock in stacks, of which as many can be chosen as there are free places on the shelves. Its
// answer is the chosen stacks, a std::vector<ItemData>. What is still on the truck isn't listed.
//
// In the tutorial, only putting everything on sale closes it.
class InventoryUI final : public BasicPopup {
 public:
  Ref<InventoryGrid> grid;
  Ref<Label> shelvesAvailableText;
  Ref<Button> sellButton;
  Ref<Button> closeButton;
  Ref<Widget> loadingSpinner;
  Ref<Widget> emptyStock;

  void Started() override;

 private:
  Task<> InitItems();
  void UpdateShelves();
  void Sell();

  std::shared_ptr<const OnInventoryOpenedSignal> signal;
};

void BuildInventoryPicker(Object& root);

}  // namespace Gavelon
