/*
 * Holds the log settings and decides which records the view shows. The filter methods maintain a
 * short list of source types, which Shows combines with the lowest level. LogManagement asks Shows
 * when the view is read, so a changed setting also applies to records kept earlier.
 */
#include "framework/core/logging/LogConfig.h"

#include <algorithm>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "framework/core/Settings.h"

namespace KvKit {

namespace {

bool Holds(const auto& types, SourceTypes type) { return std::ranges::find(types, type) != types.end(); }

}  // namespace

LogConfig::LogConfig()
    : ApplicationName(System<PlatformInfo>().BundleId), LogIntakeAPIKey(SecretSetting("LogIntakeAPIKey")) {}

LogConfig& LogConfig::Instance() { return System<LogConfig>(); }

bool LogConfig::SetTemplate(std::string_view text) {
  if (!text.contains("{0}") || !text.contains("{1}")) return false;
  lineTemplate = text;
  return true;
}

void LogConfig::SetSourceTypeFilter(std::initializer_list<SourceTypes> types) {
  filter.clear();
  AddToSourceTypeFilter(types);
}

void LogConfig::AddToSourceTypeFilter(std::initializer_list<SourceTypes> types) {
  // All replaces the list instead of joining it: adding {Ads, All} to {Game} leaves {All}.
  if (Holds(types, SourceTypes::All)) {
    filter = {SourceTypes::All};
    return;
  }
  for (const SourceTypes type : types)
    if (!Holds(filter, type)) filter.push_back(type);
}

// Erases listed entries only, so removing Game from {All} changes nothing and Game is still shown.
void LogConfig::RemoveFromSourceTypeFilter(std::initializer_list<SourceTypes> types) {
  std::erase_if(filter, [&](SourceTypes type) { return Holds(types, type); });
}

bool LogConfig::Shows(const LogRecord& record) const {
  return record.Level >= LevelOfLog && (Holds(filter, SourceTypes::All) || Holds(filter, record.SourceType));
}

}  // namespace KvKit
