#include "game/pawnshop/shop/screens/InventoryUI.h"

#include <algorithm>
#include <utility>

#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localize.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/router/RouterService.h"
#include "game/onboarding/screens/TutorialTarget.h"
#include "game/pawnshop/shop/IPawnShopController.h"
#include "game/pawnshop/shop/SellableItems.h"
#include "game/pawnshop/stock/Stacks.h"

namespace Gavelon {

void InventoryUI::Started() {
  BasicPopup::Started();
  signal = GameServices::GetService<SignalBoard>().Consume<OnInventoryOpenedSignal>();
  ShouldHandleBackKey = !signal->isOnboarding;
  grid->CanUnselect = !signal->isOnboarding;
  closeButton->GetObject().SetActive(!signal->isOnboarding);
  closeButton->Clicked.Listen(*this, [this] { ClosePopup(); });
  sellButton->Clicked.Listen(*this, [this] { Sell(); });
  grid->SelectionChanged.Listen(*this, [this] { UpdateShelves(); });
  signal->Shelves->SlotsChanged.Listen(*this, [this] { UpdateShelves(); });  // a rental may end now
  UpdateShelves();
  InitItems();
}

Task<> InventoryUI::InitItems() {
  auto& shop = GameServices::GetService<IPawnShopController>();
  shop.InventoryModel().OnRequestFailure.Listen(
      *this, [] { GameServices::GetService<RouterService>().OpenRouter(RoutingSource::PawnShopScreen); });
  const std::vector<ItemData> items = co_await GetSellableItems();
  std::vector<ItemData> stacks;
  for (const ItemData& item : items) std::ranges::copy(CutIntoStacks(item, item.Amount), std::back_inserter(stacks));
  SortByValue(stacks);
  loadingSpinner->GetObject().SetActive(false);
  emptyStock->GetObject().SetActive(stacks.empty());
  grid->Show(std::move(stacks));
  if (!signal->isOnboarding) co_return;
  const auto firstCard = [this] { return grid->itemGrid->CellAt(0); };
  co_await Until(firstCard);
  AddTutorialTarget(*firstCard()->GetWidget(), OnboardingElementType::PAWN_SHOP_FIRST_INVENTORY_ITEM);
}

void InventoryUI::UpdateShelves() {
  grid->MaxSelected = signal->Shelves->FreeSlots();
  const auto selected = std::ssize(grid->Selected());
  Localize(*shelvesAvailableText, "PawnShopFreeShelves", grid->MaxSelected - selected);
  sellButton->Interactable = selected > 0 && (!signal->isOnboarding || selected == std::ssize(grid->Stacks()));
}

void InventoryUI::Sell() {
  KvApp::Audio().PlaySound("sfx_button_select");
  std::vector<ItemData> chosen = grid->SelectedStacks();
  const auto secondsToSell = [](const ItemData& stack) {
    return GameServices::GetService<ItemRepository>().GetConfig(stack.Id)->pawnTimerSeconds;
  };
  if (signal->isOnboarding) std::ranges::stable_sort(chosen, {}, secondsToSell);  // the quickest sale comes first
  CloseWith(std::move(chosen));
}

void BuildInventoryPicker(Object& root) {
  auto& picker = root.Add<InventoryUI>();
  Stack& panel = AddPopup(root, Localized("PawnShopInventoryTitle"), 1030).Filling();
  panel.FitsContent = false;
  panel.Size = {-64, -480};
  panel.Spacing = Theme::Gap;
  picker.closeButton = AddCloseButton(panel);

  picker.shelvesAvailableText = AddText(panel, "FreeShelves", "", Theme::Body, Theme::Faded);
  Widget& stock = AddWidget<Widget>(panel, "Stock").Filling();
  picker.grid = AddInventoryGrid(stock, "Items");
  picker.loadingSpinner = AddSpinner(stock);
  Stack& empty = AddColumn(stock, "Empty").Across(Anchor::Center, 0, Theme::Margin);
  AddImage(empty, "Picture", "scenery/carton").Sized(300, 300);
  AddParagraph(empty, "Text", Localized("PawnShopInventoryEmpty"));
  empty.GetObject().SetActive(false);
  picker.emptyStock = empty;
  picker.sellButton = AddButton(panel, "Sell", Localized("PawnShopSellButton"));
  AddTutorialTarget(*picker.sellButton, OnboardingElementType::PAWN_SHOP_INVENTORY_SELL_BUTTON);
}

}  // namespace Gavelon
