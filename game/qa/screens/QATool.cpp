#include "game/qa/screens/QATool.h"

#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "framework/core/logging/KvDebug.h"

namespace Gavelon {

std::vector<QATool> QATools() {
  return {
      OnboardingQATool(),        OngoingFeaturesQATool(), OnlineQATool(), OfflineQATool(),   ServerCheatQATool(),
      LocalNotificationQATool(), LeagueQATool(),          EventQATool(),  TimescaleQATool(), AdsQATool(),
      LanguageSelectorQATool(),
  };
}

int QAToolView::NumberOf(std::string_view field) const {
  const auto number = ParseInt(TextOf(field));
  if (!number) throw std::invalid_argument(Format("{0} holds no whole number", field));
  return *number;
}

const std::string& QAToolView::TextOf(std::string_view control) const {
  const auto* input = GetObject().FindChild(control)->Get<TextInput>();
  return input ? input->Text() : Get<Label>(control).Style.text;
}

void QAToolView::SetText(std::string_view control, std::string_view text) const {
  if (auto* input = GetObject().FindChild(control)->Get<TextInput>())
    input->SetText(text);
  else
    Get<Label>(control).SetText(text);
}

void QAToolView::Run(const char* name, void (*action)(QAToolView&)) try {
  action(*this);
} catch (const NotAvailable& reason) {
  KvDebug::LogWarning(Format("[{0}][{1}] {2}", tool.Name, name, reason.what()));
} catch (const std::exception& failure) {
  KvDebug::LogError(Format("[{0}][{1}] {2}", tool.Name, name, failure.what()));
}

void QAToolView::Started() {
  if (tool.Started) Run("Started", tool.Started);
}

void QAToolView::Destroyed() {
  if (tool.Destroyed) tool.Destroyed();
}

}  // namespace Gavelon
