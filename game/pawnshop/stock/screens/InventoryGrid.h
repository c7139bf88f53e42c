#pragma once

#include <algorithm>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/core/items/IInventoryModel.h"

namespace Gavelon {

class InventoryItemUI;

// On the SignalBoard after each tap on a grid. The tutorial waits for it.
struct OnInventoryItemSelectedSignal {
  bool AllItemsSelected = false;
  bool MaxAvailableSelected = false;
};

// A scrolling grid of stacks, from which the player picks some: for the shelves, or for the truck.
//
//   grid = AddInventoryGrid(panel, "Items");
//   grid->MaxSelected = freeShelves;
//   grid->SelectionChanged.Listen(*this, [this] { sellButton->Interactable = !grid->Selected().empty(); });
//   grid->Show(stacks);                        // without a selection, from the start
//   Sell(grid->SelectedStacks());              // in the order in which they were picked
//
// The grid keeps the order that it is given; SortByValue (Stacks.h) puts the most valuable stacks first.
class InventoryGrid final : public Component {
 public:
  Ref<RecyclingList> itemGrid;

  int MaxSelected = 0;      // a tap on a further stack only shakes it
  bool CanSelect = true;    // false: the player can look and scroll, but not pick
  bool CanUnselect = true;  // false: what is picked stays picked
  Event<> SelectionChanged;

  // Leaves out stacks of unknown items, with a line in the log.
  void Show(std::vector<ItemData> stacks);

  const std::vector<ItemData>& Stacks() const { return itemsData; }
  const std::vector<int>& Selected() const { return inventoryItemsSelected; }  // positions in Stacks()
  std::vector<ItemData> SelectedStacks() const;
  std::vector<ItemData> OtherStacks() const;

  void Created() override;
  void Destroyed() override;

 private:
  void InitInventoryCell(InventoryItemUI& cell, int index, Owner& binding);
  void OnInventoryItemClicked(InventoryItemUI& cell, int index);
  bool IsSelected(int index) const { return std::ranges::count(inventoryItemsSelected, index) > 0; }
  bool Toggle(int index);  // false if the stack can't be picked, or put back
  void PublishSelection() const;

  std::vector<ItemData> itemsData;
  std::vector<int> inventoryItemsSelected;
};

// Fills its parent; it is three cards wide, about 930 units.
InventoryGrid& AddInventoryGrid(WidgetParent parent, std::string name);

}  // namespace Gavelon
