#include "game/core/popups/screens/NoCurrencyPopup.h"

#include "engine/core/Scenes.h"
#include "engine/ui/Widgets.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

static void BuildPopup(Object& root, const char* titleKey, const char* picture, const char* messageKey) {
  auto& popup = root.Add<BasicPopup>();
  Stack& panel = AddPopup(root, Localized(titleKey));
  AddImage(panel, "Picture", picture).Sized(380, 380);
  AddParagraph(panel, "Message", Localized(messageKey));
  popup.okButton = AddButton(panel, "Ok", Localized("ButtonOk"));
}

void BuildNoCurrencyPopup(Object& root) {
  BuildPopup(root, "NotEnoughCurrencyTitle", "Popups/empty_purse", "NotEnoughCurrency");
}

void BuildNoAnswerPopup(Object& root) {
  BuildPopup(root, "ConnectionErrorPopupTitle", "Popups/unplugged", "PurchaseUnanswered");
}

static bool IsTooPoor(const CurrencyAmounts& balances, const Price& price) {
  return price.Amount > (price.Kind == PriceKind::Coins ? balances.SoftCurrency : balances.HardCurrency);
}

// Ends when the router replaces the screen: balances that arrive later may already lack the price of the purchase, and
// the player would seem unable to pay.
static Task<> ExplainFailure(Ref<Object>, Price price) {
  auto& model = GameServices::GetService<CurrencyModel>();
  auto balances = model.FreshOrNull();
  if (!balances || !IsTooPoor(*balances, price)) {  // these may be outdated
    model.InvalidateCache();
    balances = co_await model.Get();
  }
  const bool isTooPoor = balances && IsTooPoor(*balances, price);
  co_await ShowPopup(isTooPoor ? SceneNameConstants::HaulNoCurrencyPopup : SceneNameConstants::PopupNoAnswer);
}

Task<> ShowPurchaseFailure(Price price) { return ExplainFailure(System<Scenes>().ActiveRoot(), price); }

}  // namespace Gavelon
