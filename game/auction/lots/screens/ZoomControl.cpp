/*
 * Turns the press and the release of a button into the start and the end of a camera zoom, and
 * tells both by signal. Hiding the button disables the control, which ends a running zoom too.
 */
#include "game/auction/lots/screens/ZoomControl.h"

#include <utility>

#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/hud/HudSignals.h"
#include "game/auction/lots/screens/CameraMover.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/characters/powers/PowerSignals.h"

namespace Gavelon {

void InspectController::Started() {
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<OnLotStartedSignal>(*this, [this] { GetObject().SetActive(true); });
  signals.AddListener<StopPowerEnemySelectionBeginSignal>(*this, [this] { GetObject().SetActive(false); });
  signals.AddListener<StopPowerEnemySelectionEndSignal>(*this, [this] { GetObject().SetActive(true); });
  // The inspection may have begun before this control existed, so its signal is looked up on the
  // board, where it stays.
  if (GameServices::GetService<SignalBoard>().Look<OnLotInspectSignal>()) GetObject().SetActive(false);
}

void InspectController::ZoomIn() {
  isZoomedIn = true;
  if (CameraMover* camera = CameraMover::Main()) camera->StartZoom();
  GameServices::GetService<SignalDispatcher>().Dispatch<InspectControllerZoomInSignal>();
}

// Also when the control goes away under the finger, or the next lot's bidding would start zoomed in.
void InspectController::ZoomOut() {
  // A release and a disabling can both arrive for one press. The second finds false and returns,
  // so each zoom ends once.
  if (!std::exchange(isZoomedIn, false)) return;
  if (CameraMover* camera = CameraMover::Main()) camera->FinishtZoom();
  if (auto* signals = GameServices::FindService<SignalDispatcher>())
    signals->Dispatch<InspectControllerZoomOutSignal>();
}

Button& AddZoomControl(WidgetParent parent) {
  Button& button = AddIconButton(parent, "Zoom", "Storage/zoom");
  auto& control = button.GetObject().Add<InspectController>();
  button.Pressed.Listen(control, [&control] { control.ZoomIn(); });
  button.Released.Listen(control, [&control] { control.ZoomOut(); });
  return button;
}

}  // namespace Gavelon
