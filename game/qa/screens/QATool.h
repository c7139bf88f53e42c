#pragma once

#include <stdexcept>
#include <string>
#include <vector>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

class QAToolView;

// One control of a tool. Its name is unique within the tool.
struct QAControl {
  enum class Kind { Button, Field, Text, Slider };

  Kind Type = Kind::Button;
  const char* Name;
  const char* Caption = "";
  void (*Action)(QAToolView& tool) = nullptr;  // of a tap, or of a change of the slider
};

// One tool of the testers' panel. QATools() lists them all.
struct QATool {
  const char* Tab;
  const char* Name;  // for the log
  std::vector<QAControl> Controls;
  void (*Created)(QAToolView& tool) = nullptr;  // when the panel opens
  void (*Started)(QAToolView& tool) = nullptr;  // when the tool is shown for the first time
  void (*Destroyed)() = nullptr;
};

// Thrown by an action that has nothing to act on now: no match, no lobby. It becomes a warning in the log.
struct NotAvailable : std::runtime_error {
  using std::runtime_error::runtime_error;
};

// A tool on the screen. Whatever an action throws ends in the log, and changes nothing else.
class QAToolView final : public Component {
 public:
  QATool tool;

  // Of the control with this name. A field without a whole number throws.
  const std::string& TextOf(std::string_view control) const;
  int NumberOf(std::string_view field) const;
  float ValueOf(std::string_view slider) const { return Get<Slider>(slider).Value(); }
  void SetText(std::string_view control, std::string_view text) const;
  void SetValue(std::string_view slider, float value) const { Get<Slider>(slider).SetValue(value); }

  void Run(const char* name, void (*action)(QAToolView& tool));

  void Started() override;
  void Destroyed() override;

 private:
  template <class W>
  W& Get(std::string_view control) const {
    return *GetObject().FindChild(control)->Get<W>();
  }
};

// The tools, in the order of their tabs.
std::vector<QATool> QATools();

QATool OnboardingQATool();
QATool OngoingFeaturesQATool();
QATool OnlineQATool();
QATool OfflineQATool();
QATool ServerCheatQATool();
QATool LocalNotificationQATool();
QATool LeagueQATool();
QATool EventQATool();
QATool TimescaleQATool();
QATool AdsQATool();
QATool LanguageSelectorQATool();

}  // namespace Gavelon
