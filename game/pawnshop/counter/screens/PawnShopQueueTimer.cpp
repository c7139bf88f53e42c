#include "game/pawnshop/counter/screens/PawnShopQueueTimer.h"

#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "framework/services/localization/Localize.h"

namespace Gavelon {
namespace {

constexpr double HurryingSeconds = 6, NoticeSeconds = 5;

const AnimatorController TextMotion{
    .States = {{.Name = "Idle", .Length = 0.1, .Moves = {FadeTo(1)}},
               {.Name = "Blink", .Length = 0.3, .Moves = {FadeFrom(1, 0.2f)}, .Loop = MoveLoop::BackAndForth}}};

// "1 : 05 : 09", "04 : 30"
std::string FormatQueueTime(TimeSpan left) {
  const int hours = static_cast<int>(left.TotalHours());
  if (hours > 0) return Format("{0} : {1:00} : {2:00}", hours, left.Minutes(), left.Seconds());
  return Format("{0:00} : {1:00}", left.Minutes(), left.Seconds());
}

}  // namespace

void PawnShopQueueTimer::Created() {
  countdown->format = FormatQueueTime;
  countdown->Ticked.Listen(*this, [this](TimeSpan left) {
    secondHand->Rotation = -6 * static_cast<float>(60 - left.Seconds());
    if (left < TimeSpan::FromSeconds(HurryingSeconds)) clockTextAnimator->SetTrigger("Blink");
  });
  countdown->Finished.Listen(*this, [this] {
    clockTextAnimator->SetTrigger("Idle");
    OnFinishTimer();
  });
}

void PawnShopQueueTimer::UpdateTimer(DateTime timerEnd) {
  blinking.Stop();
  clockTextAnimator->SetTrigger("Idle");
  countdown->Start(timerEnd);
}

void PawnShopQueueTimer::StopTimer() {
  countdown->Stop();
  Localize(*countdown->text, "Pawnshop2TimerFull");
  blinking.Stop();
  blinking = BlinkForAMoment();
}

Task<> PawnShopQueueTimer::BlinkForAMoment() {
  clockTextAnimator->SetTrigger("Blink");
  co_await Seconds(NoticeSeconds);
  clockTextAnimator->SetTrigger("Idle");
}

PawnShopQueueTimer& AddQueueTimer(WidgetParent parent) {
  constexpr float size = 300;
  Widget& clock = AddWidget<Widget>(parent, "Clock").Sized(size, size + 60);
  Image& face = AddImage(clock, "Face", "Pawnshop/clock").At(Anchor::Top).Sized(size, size);
  Image& hand = AddImage(face, "Hand", "Pawnshop/clock-hand").Filling();
  Box& plate = AddWidget<Box>(clock, "Plate").At(Anchor::Bottom).Sized(size + 20, 92);
  plate.Style = Theme::Surface(Theme::Night, 24, 6, 10);
  plate.Style.borderColor = Theme::Gold;
  Label& text = AddText(plate, "Time", "", Theme::Heading, Theme::Gold).Filling(Theme::Tight);
  text.Style.weight = FontWeight::Bold;

  auto& countdown = clock.GetObject().Add<CountdownLabel>();
  countdown.text = text;
  auto& timer = clock.GetObject().Add<PawnShopQueueTimer>();
  timer.countdown = countdown;
  timer.secondHand = hand.GetObject();
  timer.clockTextAnimator = text.GetObject().Add<Animator>(TextMotion);
  return timer;
}

}  // namespace Gavelon
