/*
 * Loads the debug panel's settings on first use, keeps them in a runtime system and applies the
 * log switch on every Get, so a change made to the switch elsewhere lasts only until the next
 * call.
 */
#include "framework/core/debug/DebugLogConfig.h"

#include <optional>

#include "engine/assets/Assets.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/logging/LogConfig.h"

namespace KvKit {

namespace {

struct LoadedDebugLogConfig {
  static constexpr bool IsSystem = true;
  std::optional<DebugLogConfig> config;
};

DebugLogConfig Load() {
  try {
    if (const auto text = System<Assets>().ReadText("DebugLogConfig"))
      return FromJson<DebugLogConfig>(std::string_view(*text));
  } catch (const JsonError& error) {
    // A broken file doesn't end the function here: it goes on to the warning and the defaults, as
    // a missing one does.
    KvDebug::LogError(Format("DebugLogConfig can't be read: {0}", error.what()));
  }
  KvDebug::LogWarning("No DebugLog configs were set for this project. Read information at DebugLogConfig");
  return {};
}

}  // namespace

const DebugLogConfig& DebugLogConfig::Get() {
  auto& config = System<LoadedDebugLogConfig>().config;
  if (!config) config = Load();
  config->Initialize();
  return *config;
}

void DebugLogConfig::Initialize() const {
  Engine::LogInfo("=====INITIALIZING DEBUG LOG CONFIG=======");
  LogConfig::Instance().ShouldSendToLogIntake = LogToLogIntake;
}

}  // namespace KvKit
