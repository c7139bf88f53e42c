#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/data/Format.h"
#include "engine/data/Record.h"
#include "framework/KvKit.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

// What the remote configuration says about a key: the value that the hosted backend has for this player, completed
// with the default that the app brings in assets/KvRemoteConfig/. Every key has a default there; callers pass none.
//
//   const JsonDocument haul(KvApp::RemoteConfig().GetValue("HaulRemoteConfig"));
//   if (haul["SellSlotsEnabled"].Bool()) ...
//
// Rules:
// - A lookup never throws. A key that is missing everywhere is an error in the log, and reads as "".
// - Defaults, and objects completed with them, are JSON texts in which every scalar is quoted: {"slots":"4"}. JSON
//   nodes read them all the same. A default that is a mere text keeps its quotes as well: take them off.
// - A remote value of another kind than its default counts for nothing: a typo in the console breaks no client.
class IRemoteConfig {
 public:
  virtual ~IRemoteConfig() = default;

  virtual std::string GetValue(std::string_view key) const = 0;
  virtual std::string GetRemoteValue(std::string_view key) const = 0;  // as the backend has it; "" when it hasn't
  virtual std::string GetShippedValue(std::string_view key) const = 0;

  // The value as a described record, a number, a flag or a text without quotes. One that doesn't fit is an error in
  // the log, and the shipped default is read instead.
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
