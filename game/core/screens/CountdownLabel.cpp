#include "game/core/screens/CountdownLabel.h"

namespace Gavelon {

void CountdownLabel::Start(DateTime endTime) {
  Stop();
  end = endTime.Kind() == DateTimeKind::Utc ? endTime.ToLocal() : endTime;
  if (IsActive()) Enabled();
}

void CountdownLabel::Stop() {
  end.reset();
  whileEnabled.StopAll();
}

void CountdownLabel::Enabled() {
  if (!end) return;
  const DateTime started = *end;
  const Task<> ticking =
      TimerUtils::UpdateTimerCoroutine(*this, started, [this](TimeSpan left) { Show(left); }, [this] { Finish(); });
  // The first tick has run already, and its listeners may have stopped or replaced this countdown.
  if (end != started || !IsActive()) return ticking.Stop();
  whileEnabled.Add(ticking);
}

void CountdownLabel::Show(TimeSpan left) {
  text->SetText(format(left));
  Ticked(left);
}

void CountdownLabel::Finish() {
  end.reset();
  text->SetText(format(TimeSpan()));
  Finished();
}

}  // namespace Gavelon
