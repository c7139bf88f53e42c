#include "game/core/popups/screens/PackPopup.h"

#include <utility>

#include "engine/core/Runtime.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "game/core/popups/screens/NoCurrencyPopup.h"

namespace Gavelon {

void PackPopup::AddPack(std::string name, Pack pack) {
  Stack& card = AddCard(*packRow, std::move(name)).Filling();
  Widget& display = AddWidget<Widget>(card, "Display").Filling();
  AddImage(display, "Glow", "Popups/glow").Filling(-Theme::Gap);
  AddImage(display, "Picture").Filling(Theme::Gap).Load(pack.PictureKey);
  AddOutlinedText(display, "Amount", pack.AmountText).At(Anchor::Bottom, {80, 0}).Sized(200, 130);
  PriceButton& button = AddPriceButton(card, "Buy", pack.Price);
  button.Clicked.Listen(*this, [this, &button, pack = std::move(pack)] { Purchase(pack, button); });
}

Task<> PackPopup::Purchase(Pack pack, Ref<PriceButton> button) {
  if (busy->IsSet()) co_return;
  KvApp::Audio().PlaySound("sfx_button_select");
  const Subscription buying = busy->Hold();
  const Subscription waiting = button->ShowWaiting();
  isBought = co_await pack.Buy();
  if (!isBought) failed = pack.Price;
  if (isBought && !boughtSound.empty()) KvApp::Audio().PlaySound(boughtSound);
  Close();
}

Task<> PackPopup::DoClose() {
  co_await Leave();
  Closed(isBought);
  RemoveScene();
  if (failed) ShowPurchaseFailure(*failed);
}

PackPopup& AddPackPopup(Object& root, const LabelText& title, const LabelText& message) {
  auto& popup = root.Add<PackPopup>();
  Stack& panel = AddPopup(root, title);
  AddParagraph(panel, "Message", message);
  popup.packRow = AddRow(panel, "Packs", 600);
  popup.okButton = AddCloseButton(panel);
  popup.busy = root.Add<BusyFlag>();
  popup.busy->LockChanged.Listen(popup, [&popup](bool isLocked) { popup.okButton->Interactable = !isLocked; });
  return popup;
}

}  // namespace Gavelon
