#include "game/pawnshop/stock/screens/InventoryGrid.h"

#include <algorithm>

#include "engine/data/Format.h"
#include "engine/motion/Tween.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/core/items/ItemConfig.h"
#include "game/pawnshop/stock/screens/InventoryItemUI.h"

namespace Gavelon {
namespace {

constexpr int Columns = 3;

bool IsUnknown(const ItemData& stack) {
  if (GameServices::GetService<ItemRepository>().GetConfig(stack.Id)) return false;
  KvDebug::LogError(Format("Invalid Item Id! {0}", stack.Id));
  return true;
}

}  // namespace

void InventoryGrid::Created() {
  itemGrid = *GetObject().Get<RecyclingList>();
  itemGrid->BindCell = [this](Object& cell, int index, Owner& binding) {
    InitInventoryCell(*cell.Get<InventoryItemUI>(), index, binding);
  };
}

void InventoryGrid::Destroyed() { GameServices::GetService<SignalBoard>().Unpublish<OnInventoryItemSelectedSignal>(); }

void InventoryGrid::Show(std::vector<ItemData> stacks) {
  std::erase_if(stacks, IsUnknown);
  itemsData = std::move(stacks);
  inventoryItemsSelected.clear();
  itemGrid->SetCount(static_cast<int>(itemsData.size()));
  itemGrid->ScrollToStart();
}

std::vector<ItemData> InventoryGrid::SelectedStacks() const {
  std::vector<ItemData> stacks;
  for (const int index : inventoryItemsSelected) stacks.push_back(itemsData[index]);
  return stacks;
}

std::vector<ItemData> InventoryGrid::OtherStacks() const {
  std::vector<ItemData> stacks;
  for (int index = 0; index < std::ssize(itemsData); ++index)
    if (!IsSelected(index)) stacks.push_back(itemsData[index]);
  return stacks;
}

void InventoryGrid::InitInventoryCell(InventoryItemUI& cell, int index, Owner& binding) {
  cell.Init(itemsData[index]);
  cell.ShowSelected(IsSelected(index));
  cell.button->Clicked.Listen(binding, [this, &cell, index] { OnInventoryItemClicked(cell, index); });
}

void InventoryGrid::OnInventoryItemClicked(InventoryItemUI& cell, int index) {
  if (!CanSelect || !cell.AcceptsTap()) return;
  KvApp::Audio().PlaySound("sfx_pawn_item_sell_select");
  const bool hasChanged = Toggle(index);
  if (!hasChanged) TweenShake(*this, cell.GetObject(), 0.3, {14, 0}, 20);
  cell.ShowSelected(IsSelected(index));
  PublishSelection();
  if (hasChanged) SelectionChanged();
}

bool InventoryGrid::Toggle(int index) {
  const auto selected = std::ranges::find(inventoryItemsSelected, index);
  if (selected != inventoryItemsSelected.end()) {
    if (CanUnselect) inventoryItemsSelected.erase(selected);
    return CanUnselect;
  }
  if (std::ssize(inventoryItemsSelected) >= MaxSelected) return false;
  inventoryItemsSelected.push_back(index);
  return true;
}

void InventoryGrid::PublishSelection() const {
  const auto count = std::ssize(inventoryItemsSelected);
  GameServices::GetService<SignalBoard>().Publish(OnInventoryItemSelectedSignal{
      .AllItemsSelected = count == std::ssize(itemsData), .MaxAvailableSelected = count == MaxSelected});
}

InventoryGrid& AddInventoryGrid(WidgetParent parent, std::string name) {
  RecyclingList& list = AddList(parent, std::move(name), InventoryItemCard, InventoryItemSize, Columns);
  list.Spacing = Theme::Gap;
  list.Size.x = 2 * Theme::Gap;  // room for the frames of selected cards
  return list.GetObject().Add<InventoryGrid>();
}

}  // namespace Gavelon
