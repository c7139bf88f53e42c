/*
 * Loads the single build configuration on first use and keeps it for later calls. Load takes the
 * plain values from the asset and then overwrites the secret members from settings, and ToString
 * blanks those same members in a copy. Both go through ForEachSecret, so they agree on what is
 * secret.
 */
#include "framework/core/logging/BuildConfig.h"

#include <algorithm>
#include <concepts>
#include <stdexcept>

#include "engine/assets/Assets.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"
#include "engine/data/Text.h"
#include "framework/core/Settings.h"

namespace KvKit {

namespace {

struct LoadedBuildConfig {
  static constexpr bool IsSystem = true;

  std::optional<BuildConfig> config;
};

// Matches string members by name against Secrets, so a secret that isn't a described std::string
// member is skipped.
void ForEachSecret(BuildConfig& config, auto visitor) {
  ForEachMember(config, [&]<class T>(std::string_view name, T& member) {
    if constexpr (std::same_as<T, std::string>)
      if (std::ranges::find(BuildConfig::Secrets, name) != std::end(BuildConfig::Secrets)) visitor(name, member);
  });
}

BuildConfig Load() {
  const Assets& assets = System<Assets>();
  const auto found = assets.TextsIn("BuildConfig");
  if (found.empty())
    throw std::runtime_error("Could not find any BuildConfig. Create a config asset at the resources folder.");
  if (found.size() > 1) throw std::runtime_error("Multiple BuildConfig files found. Please remove exceeding configs.");
  auto config = FromJson<BuildConfig>(std::string_view(assets.ReadText(found.front()).value_or("")));
  // Replaces whatever the file holds for a secret.
  ForEachSecret(config, [](std::string_view name, std::string& member) { member = SecretSetting(name); });
  return config;
}

BuildConfig& Loaded() {
  auto& config = System<LoadedBuildConfig>().config;
  // Assigned after Load has returned, so an exception leaves it empty.
  if (!config) config = Load();
  return *config;
}

}  // namespace

const BuildConfig& BuildConfig::Get() { return Loaded(); }
void BuildConfig::EnableDebugging() { Loaded().debugTools = Loaded().debugLogs = true; }

bool BuildConfig::DebugBuild() const { return System<PlatformInfo>().IsDebugBuild; }

std::string BuildConfig::StoreString() const { return ToLower(EnumName(store)); }

std::string BuildConfig::ToString() const {
  // Works on a copy, because the loaded record must keep its secrets.
  BuildConfig shown = *this;
  ForEachSecret(shown, [](std::string_view, std::string& member) { member.clear(); });
  return ToJson(shown, {.Layout = JsonLayout::Indented});
}

}  // namespace KvKit
