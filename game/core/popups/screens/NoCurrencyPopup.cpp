#include "game/core/popups/screens/NoCurrencyPopup.h"

#include "engine/ui/Widgets.h"
#include "framework/services/localization/Localize.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

void BuildNoCurrencyPopup(Object& root) {
  auto& popup = root.Add<BasicPopup>();
  Stack& panel = AddPopup(root, Localized("NotEnoughCurrencyTitle"));
  AddImage(panel, "Purse", "Popups/empty_purse").Sized(380, 380);
  AddParagraph(panel, "Message", Localized("NotEnoughCurrency"));
  popup.okButton = AddButton(panel, "Ok", Localized("ButtonOk"));
}

}  // namespace Gavelon
