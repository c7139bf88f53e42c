#include "game/core/screens/ReconnectionNotice.h"

#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/localization/Localize.h"
#include "game/core/api/RequestSignals.h"

namespace Gavelon {

Widget& AddReconnectionNotice(WidgetParent parent) {
  Box& notice = AddWidget<Box>(parent, "Reconnecting").Sized(760, 120);
  notice.Style = Theme::Surface(Theme::Night, 60, 4, 16);
  notice.LiftedTo = Layer::Popup;
  notice.BlocksTaps = false;
  AddSpinner(notice).At(Anchor::Left, {Theme::Gap, 0}).Sized(76, 76);
  Label& text = AddText(notice, "Text", Localized("Reconnecting"), Theme::Body, Theme::Cream);
  text.At(Anchor::Right, {-Theme::Gap, 0}).Sized(590, 90);
  notice.GetObject().SetActive(false);

  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  dispatcher.AddListener<TryingToReconnectSignal>(notice, [&notice] { notice.GetObject().SetActive(true); });
  dispatcher.AddListener<ReconnectionFinishedSignal>(notice, [&notice] { notice.GetObject().SetActive(false); });
  return notice;
}

}  // namespace Gavelon
