#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Event.h"
#include "engine/data/Format.h"
#include "engine/data/Record.h"
#include "framework/KvKit.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

// Remote configuration. A key's value is the one that the hosted backend has for this player, completed with the
// default shipped in assets/KvRemoteConfig/. Every key has a default there, so callers pass none.
//
//   const JsonDocument haul(KvApp::RemoteConfig().GetValue("HaulRemoteConfig"));
//   if (haul["SellSlotsEnabled"].Bool()) ...
//
// Rules:
// - A lookup never throws. A key without a remote value and without a default logs an error and reads as "".
// - Defaults, and objects completed with them, are JSON in which every scalar is quoted: {"slots":"4"}. JsonNode reads
//   quoted numbers and flags as usual. A plain text default is quoted too, so strip its quotes.
// - A remote value of another JSON type than its default is ignored, so a typo in the console breaks no client.
class IRemoteConfig {
 public:
  virtual ~IRemoteConfig() = default;

  // KvRemoteConfig never raises it. The game's first scene opens only after the module has been initialized.
  Event<> FinishedInitialization;

  virtual std::string GetValue(std::string_view key) const = 0;
  // The fetched value as it came, or else the default; "" when there is neither.
  virtual std::string GetRemoteValue(std::string_view key) const = 0;
  virtual std::string GetShippedValue(std::string_view key) const = 0;

  // The value as a described record, a number, a flag or an unquoted text. A value that can't be read as T logs an
  // error, and the shipped default is used instead.
  template <class T>
  std::optional<T> GetValue(std::string_view key) const {
    const std::string value = GetValue(key);
    if (auto read = Read<T>(key, value)) return read;
    const std::string shipped = GetShippedValue(key);
    return shipped.empty() || shipped == value ? std::nullopt : Read<T>(key, shipped);
  }

 private:
  template <class T>
  static std::optional<T> Read(std::string_view key, const std::string& json) {
    std::string why = "There is no value.";
    try {
      const bool isPlainText = std::same_as<T, std::string> && !json.starts_with('"');
      if (!json.empty()) return FromJson<T>(std::string_view(isPlainText ? ToJson(json) : json));
    } catch (const JsonError& error) {
      why = error.what();
    }
    KvDebug::LogError(Format("Cant get key {0} on {1} type! {2}", key, TypeName<T>(), why), "KvRemoteConfig");
    return {};
  }
};

}  // namespace KvKit
