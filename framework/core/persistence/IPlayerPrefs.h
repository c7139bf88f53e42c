#pragma once

#include <concepts>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "framework/KvKit.h"
#include "framework/core/persistence/LibraryDatabase.h"

namespace KvKit {

// Typed values by key, kept across runs: numbers, flags, enumerations, texts, date-times and described records.
//
//   prefs.Set("notFirstSession", true);
//   int version = prefs.Get("GameFixVersion", 0);
//
// Rules:
// - Keys are compared exactly. A missing key reads as the default.
// - A stored value that doesn't fit the asked type throws a JsonError. What runs at start-up asks GetOrDefault(), so
//   that one bad value can't stop every start.
// - A Set is on the disk when it returns, and logged when it fails. Nothing is cached: each Get reads one row.
class IPlayerPrefs {
 public:
  virtual ~IPlayerPrefs() = default;

  // Texts are stored as std::string, whatever they come in.
  template <class T>
  using Stored = std::conditional_t<std::convertible_to<const T&, std::string_view>, std::string, T>;

  template <class T>
  void Set(std::string_view id, const T& value) {
    Save(id, ToJson<Stored<T>>(value), TypeName<Stored<T>>());
  }

  template <class T>
  Stored<T> Get(std::string_view id, const T& defaultValue) {
    const auto json = Load(id);
    return json ? FromJson<Stored<T>>(std::string_view(*json)) : Stored<T>(defaultValue);
  }

  // As Get(), but a value that can't be read is logged and counts as missing.
  template <class T>
  Stored<T> GetOrDefault(std::string_view id, const T& defaultValue) {
    try {
      return Get(id, defaultValue);
    } catch (const std::runtime_error& error) {
      KvDebug::LogError(Format("The preference {0} can't be read: {1}", id, error.what()), "KvPlayerPrefs");
      return defaultValue;
    }
  }

  // Whether the key is there. When it isn't, the value is its type's default.
  template <class T>
  bool TryGet(std::string_view id, T& value) {
    const auto json = Load(id);
    value = json ? FromJson<T>(std::string_view(*json)) : T{};
    return json.has_value();
  }

  virtual void DeleteValue(std::string_view id) = 0;
  virtual bool HasKey(std::string_view id) = 0;
  virtual std::vector<KvUserPrefs> GetAllUserPrefs() = 0;

 protected:
  virtual void Save(std::string_view id, std::string json, std::string_view typeName) = 0;
  virtual std::optional<std::string> Load(std::string_view id) = 0;
};

}  // namespace KvKit
