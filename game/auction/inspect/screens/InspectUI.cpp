/*
 * Builds and runs the countdown panel. At its start it works out the end of the phase from the
 * start time on the signal board; the bar and the text are then derived from that end at each
 * update, so uneven frames add up to no error. The signal that a lot has started, or a missing
 * phase, closes the panel and unloads the scene. Reaching zero doesn't: the panel stays at 0.0
 * until the signal comes.
 */
#include "game/auction/inspect/screens/InspectUI.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localization.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/match/screens/HudLayout.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/core/config/GameConfig.h"

namespace Gavelon {

namespace {

constexpr double ExitSeconds = 0.5;

const AnimatorController PanelMotion{
    .States = {{.Name = "InfoIn", .Length = Theme::Smooth, .Moves = {SlideYFrom(-320, 0, Ease::OutBack)}},
               {.Name = "InfoOut", .Length = Theme::Smooth, .Moves = {SlideYTo(-320, Ease::InBack), FadeTo(0)}}}};

class InspectUI final : public Component {
 public:
  Ref<Animator> animator;
  Ref<Label> countdownText;
  Ref<Slider> timeLeft;

  void Started() override {
    GameServices::GetService<SignalDispatcher>().AddListener<OnLotStartedSignal>(*this, [this] { Close(); });
    duration = GameServices::GetService<GameConfigRepository>().GetConfig().InspectDuration / 1000.0;
    // The listener alone would miss a phase that had ended before this screen opened, so the board
    // is asked too.
    if (const auto phase = GameServices::GetService<SignalBoard>().Look<OnLotInspectSignal>())
      endInspectDateTime = phase->StartInspectPhase + TimeSpan::FromSeconds(duration);
    else
      Close();
  }

  void Update() override {
    const double remaining = std::max(0.0, (endInspectDateTime - System<Clock>().UtcNow()).TotalSeconds());
    // A duration of 0 shows an empty bar instead of dividing by zero.
    timeLeft->SetValue(duration > 0 ? static_cast<float>(remaining / duration) : 0);
    // Sets the text when the shown tenth changes: 12.34 and 12.31 both round to 123 and show 12.3.
    // The exchange stores the new value and returns the old one; the initial -1 can't occur here,
    // so the first update writes the text.
    if (const long tenths = std::lround(remaining * 10); std::exchange(shownTenths, tenths) != tenths)
      countdownText->SetText(
          Format("{0:F1} {1}", static_cast<double>(tenths) / 10, Localization::Get("PawnTimeSeconds")));
  }

 private:
  Task<> Close() {
    animator->SetTrigger("InfoOut");
    co_await Seconds(ExitSeconds);
    // The scene also holds the inspect controller, so this ends a running inspection.
    System<Scenes>().UnloadSceneOf(GetObject());
  }

  double duration = 0;  // of the phase, in seconds
  DateTime endInspectDateTime;
  long shownTenths = -1;
};

}  // namespace

void AddInspectCountdown(Object& root) {
  using namespace HudLayout;
  Box& panel = AddWidget<Box>(root, "InspectPanel").At(Anchor::LowerLeft, {MiddleColumn, Edge});
  panel.Order = 1;  // over the bid button, whose scene opens later
  panel.Sized(Display::Width - MiddleColumn - Edge, 230).Style = Theme::Surface(Theme::Teal, Theme::PanelRadius, 6, 14);
  auto& countdown = panel.GetObject().Add<InspectUI>();
  AddImage(panel, "Lens", "inspect/lens").At(Anchor::Left, {Theme::Tight, 0}).Sized(170, 170);
  AddOutlinedText(panel, "Title", Localized("InspectTitle"), Theme::Title)
      .At(Anchor::UpperRight, {-Theme::Gap, -22})
      .Sized(470, 96);
  countdown.timeLeft = AddProgressBar(panel, "TimeLeft").At(Anchor::LowerLeft, {190, 48}).Sized(300, 44);
  countdown.countdownText = AddOutlinedText(panel, "InspectCountdown", "", Theme::Heading)
                                .At(Anchor::LowerRight, {-Theme::Tight, 36})
                                .Sized(180, 70);
  // Started may trigger the animator at once, so the references have to be set before it runs.
  countdown.animator = panel.GetObject().Add<Animator>(PanelMotion);
}

}  // namespace Gavelon
