#include "game/core/screens/CountdownLabel.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/services/localization/Localization.h"
#include "game/core/api/ServerClock.h"

namespace Gavelon {

void CountdownLabel::Start(DateTime endTime) {
  Stop();
  end = endTime.ToUtc();
  if (IsActive()) Enabled();
}

void CountdownLabel::Stop() {
  end.reset();
  whileEnabled.StopAll();
}

void CountdownLabel::Enabled() {
  if (!end) return;
  shownMinute.reset();
  Localization::OnLocalizationLanguageChange().Listen(whileEnabled, [this] {
    shownMinute.reset();
    if (end) UpdateText(std::max(TimeSpan(), *end - System<ServerClock>().UtcNow()));
  });
  const DateTime started = *end;
  const Task<> ticking =
      TimerUtils::UpdateTimerCoroutine(*this, started, [this](TimeSpan left) { Show(left); }, [this] { Finish(); });
  // The first tick has run already, and its listeners may have stopped or replaced this countdown.
  if (end != started || !IsActive()) return ticking.Stop();
  whileEnabled.Add(ticking);
}

void CountdownLabel::Show(TimeSpan left) {
  UpdateText(left);
  Ticked(left);
}

void CountdownLabel::UpdateText(TimeSpan left) {
  const TimeSpan minute = TimeSpan::FromMinutes(std::floor(left.TotalMinutes()));
  const bool isNewMinute = std::exchange(shownMinute, minute) != minute;
  if (isNewMinute || showsSeconds) text->SetText(format(left));
  if (isNewMinute) showsSeconds = text->Text() != format(minute);
}

void CountdownLabel::Finish() {
  end.reset();
  text->SetText(format(TimeSpan()));
  Finished();
}

}  // namespace Gavelon
