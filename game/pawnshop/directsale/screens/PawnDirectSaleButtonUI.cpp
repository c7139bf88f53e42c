#include "game/pawnshop/directsale/screens/PawnDirectSaleButtonUI.h"

#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/core/config/GameConfig.h"
#include "game/pawnshop/shop/PawnShopSignals.h"
#include "game/pawnshop/shop/SellableItems.h"
#include "game/pawnshop/shop/screens/TallButton.h"

namespace Gavelon {

void PawnDirectSaleButtonUI::Started() {
  button->Clicked.Listen(*this, [this] { OnClick(); });
  countdown->Finished.Listen(*this, [this] { SetEnabled(); });
  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  dispatcher.AddListener<SellItemsIapFinishedSignal>(*this, [this] { UpdateButton(); });
  dispatcher.AddListener<OnPawnShopPawnItemsSignal>(*this, [this] { UpdateButton(); });
  dispatcher.AddListener<InvalidateInventoryItems>(*this, [this] { UpdateButton(); });
  UpdateButton();
}

// Counts the entries of the stock, not their pieces. A player who has paid already may sell with fewer.
Task<> PawnDirectSaleButtonUI::UpdateButton() {
  const auto stock = co_await GetSellableItems();
  const int needed = GameServices::GetService<GameConfigRepository>().GetConfig().PawnDirectSaleMinAmount;
  const bool isOpen = std::ssize(stock) >= needed || GameServices::GetService<DirectSaleModel>().HasPaid();
  button->Interactable = isOpen;
  picture->GetObject().SetActive(isOpen);
  condition->GetObject().SetActive(!isOpen);
}

void PawnDirectSaleButtonUI::SetDisabled(DateTime endTime) {
  button->Interactable = false;
  countdown->Start(endTime);
}

void PawnDirectSaleButtonUI::SetEnabled() {
  StopTimer();
  button->Interactable = true;
}

void PawnDirectSaleButtonUI::StopTimer() {
  countdown->Stop();
  countdown->text->SetText("");
}

PawnDirectSaleButtonUI& AddDirectSaleButton(WidgetParent row) {
  Button& button =
      AddTallButton(row, "DirectSale", Localized("PawnShopDirectSaleTitle"), ButtonKind::Secondary).Sized(0, 226);
  auto& sale = button.GetObject().Add<PawnDirectSaleButtonUI>();
  sale.picture = AddButtonPicture(button, "DirectSale/sign");
  const int needed = GameServices::GetService<GameConfigRepository>().GetConfig().PawnDirectSaleMinAmount;
  sale.condition = AddText(button, "Condition", Localized("PawnShopDirectSaleCondition", needed), Theme::Small)
                       .Across(Anchor::Top, 120, Theme::Tight, -Theme::Tight);
  sale.condition->GetObject().SetActive(false);
  sale.button = button;
  sale.countdown = button.GetObject().Add<CountdownLabel>();
  sale.countdown->text = AddOutlinedText(button, "TimeLeft", "", Theme::Small).Across(Anchor::Top, 56, Theme::Tight);
  sale.countdown->text->DisabledColor = Theme::Ink;
  sale.countdown->format = [](TimeSpan left) { return TimerUtils::FormatTimerTextLetters(left, true); };
  return sale;
}

}  // namespace Gavelon
