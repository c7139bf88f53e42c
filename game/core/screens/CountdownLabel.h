#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Component.h"
#include "engine/ui/Label.h"
#include "game/core/timers/TimerUtils.h"

namespace Gavelon {

// Shows the time that is left until a date of the server in a label, and updates it every second.
//
//   auto& countdown = root.Add<CountdownLabel>();
//   countdown.text = AddText(panel, "TimeLeft", "");
//   countdown.format = [](TimeSpan left) { return TimerUtils::FormatTimerTextLetters(left, false); };
//   countdown.Finished.Listen(popup, [&popup] { popup.ClosePopup(); });
//   countdown.Start(season.EndDate);
//
// It does nothing while it is inactive, and catches up when it becomes active again.
class CountdownLabel final : public Component {
 public:
  Ref<Label> text;
  // Depends only on the time left and the language. While it shows no seconds, it is called only when a minute begins.
  std::function<std::string(TimeSpan left)> format = TimerUtils::FormatTimerText;

  // Replaces the running countdown. The date is local time unless its kind is Utc. If it has passed already, Finished
  // is raised inside the call.
  void Start(DateTime endTime);
  // Leaves the text as it is, and doesn't raise Finished.
  void Stop();
  bool IsRunning() const { return end.has_value(); }

  // Raised every second, for whatever else depends on the time left, such as a price.
  Event<TimeSpan> Ticked;
  // Raised once, after the label has been set to zero.
  Event<> Finished;

  void Enabled() override;

 private:
  void Show(TimeSpan left);
  void UpdateText(TimeSpan left);
  void Finish();

  std::optional<DateTime> end;          // UTC
  std::optional<TimeSpan> shownMinute;  // the whole minutes that were left when the text was last set
  bool showsSeconds = false;
};

}  // namespace Gavelon
