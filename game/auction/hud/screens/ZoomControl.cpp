#include "game/auction/hud/screens/ZoomControl.h"

#include <utility>

#include "engine/core/Clock.h"
#include "engine/motion/Animator.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/hud/HudSignals.h"
#include "game/auction/lots/screens/CameraMover.h"
#include "game/auction/match/PowerUseSignals.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/screens/SpeechBubble.h"

namespace Gavelon {
namespace {

constexpr double TapSeconds = 0.35;  // a shorter press is a tap

const AnimatorController HintMotion{
    .States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
               {.Name = "In", .Length = Theme::Quick, .Next = "Shown", .Moves = {FadeTo(1), ScaleFrom(0.6f)}},
               {.Name = "Shown", .Length = 1.5, .Next = "Out"},
               {.Name = "Out", .Length = Theme::Smooth, .Next = "Hidden", .Moves = {FadeTo(0)}}}};

class InspectController final : public Component {
 public:
  Ref<Animator> hint;

  void ZoomIn();
  void ZoomOut();

  void Started() override;
  void Disabled() override { ZoomOut(); }

 private:
  bool isZoomedIn = false;
  double pressedAt = 0;
};

Animator& AddHint(Button& button) {
  Box& bubble = AddSpeechBubble(button, "HoldHint", Anchor::Bottom).At(Anchor::UpperLeft, {0, 128}).Sized(320, 100);
  bubble.GetObject().FindChild("Tail")->Position.x = button.Size.x / 2 - bubble.Size.x / 2;
  AddText(bubble, "Text", Localized("ZoomHold")).Filling(Theme::Tight);
  return bubble.GetObject().Add<Animator>(HintMotion);
}

}  // namespace

void InspectController::Started() {
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<OnLotStartedSignal>(*this, [this] { GetObject().SetActive(true); });
  signals.AddListener<StopPowerEnemySelectionBeginSignal>(*this, [this] { GetObject().SetActive(false); });
  signals.AddListener<StopPowerEnemySelectionEndSignal>(*this, [this] { GetObject().SetActive(true); });
  if (GameServices::GetService<SignalBoard>().Look<OnLotInspectSignal>()) GetObject().SetActive(false);
}

void InspectController::ZoomIn() {
  isZoomedIn = true;
  pressedAt = System<Clock>().GameTime();
  if (CameraMover* camera = CameraMover::Main()) camera->StartZoom();
  GameServices::GetService<SignalDispatcher>().Dispatch<InspectControllerZoomInSignal>();
}

// Also when the control goes away under the finger, or the next lot's bidding would start zoomed in.
void InspectController::ZoomOut() {
  if (!std::exchange(isZoomedIn, false)) return;
  if (hint && System<Clock>().GameTime() - pressedAt < TapSeconds) hint->SetTrigger("In");
  if (CameraMover* camera = CameraMover::Main()) camera->FinishtZoom();
  if (auto* signals = GameServices::FindService<SignalDispatcher>())
    signals->Dispatch<InspectControllerZoomOutSignal>();
}

Button& AddZoomControl(WidgetParent parent) {
  Button& button = AddIconButton(parent, "Zoom", "Storage/zoom");
  auto& control = button.GetObject().Add<InspectController>();
  button.Pressed.Listen(control, [&control] { control.ZoomIn(); });
  button.Released.Listen(control, [&control] { control.ZoomOut(); });
  control.hint = AddHint(button);
  return button;
}

}  // namespace Gavelon
