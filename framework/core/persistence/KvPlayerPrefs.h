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

// The app's preferences: typed values by key, kept across runs. Numbers, flags, enumerations, texts, date-times and
// described records; each is a row of the table KvUserPrefs.
//
//   KvPlayerPrefs::Set("notFirstSession", true);
//   int version = KvPlayerPrefs::Get("GameFixVersion", 0);
//
// Rules:
// - Keys are compared exactly. A missing key reads as the default.
// - A stored value that doesn't fit the requested type throws a JsonError. Start-up code should call GetOrDefault(), so
//   that one bad value can't stop every start.
// - A Set outlasts a kill of the game when it returns, but the last seconds can be lost in a power cut. What can't be
//   written, as on a full disk, is logged, and kept in memory until that works.
// - Nothing else is cached: each Get reads one row.
class KvPlayerPrefs {
 public:
  // Texts are stored as std::string, whichever string type they are passed as.
  template <class T>
  using Stored = std::conditional_t<std::convertible_to<const T&, std::string_view>, std::string, T>;

  template <class T>
  static void Set(std::string_view id, const T& value) {
    Save(id, ToJson<Stored<T>>(value), TypeName<Stored<T>>());
  }

  template <class T>
  static Stored<T> Get(std::string_view id, const T& defaultValue) {
    const auto json = Load(id);
    return json ? FromJson<Stored<T>>(std::string_view(*json)) : Stored<T>(defaultValue);
  }

  // As Get(), but a value that can't be read is logged and counts as missing.
  template <class T>
  static Stored<T> GetOrDefault(std::string_view id, const T& defaultValue) {
    try {
      return Get(id, defaultValue);
    } catch (const std::runtime_error& error) {
      KvDebug::LogError(Format("The preference {0} can't be read: {1}", id, error.what()), "KvPlayerPrefs");
      return defaultValue;
    }
  }

  // Whether the key is there. When it isn't, the value is its type's default.
  template <class T>
  static bool TryGet(std::string_view id, T& value) {
    const auto json = Load(id);
    value = json ? FromJson<T>(std::string_view(*json)) : T{};
    return json.has_value();
  }

  static bool HasKey(std::string_view id);
  static void DeleteValue(std::string_view id);
  static std::vector<KvUserPrefs> GetAllUserPrefs();

  // Waits for the disk. Call it after a Set of what the player is owed, and only then.
  static void Flush();

 private:
  static void Save(std::string_view id, std::string json, std::string_view typeName);
  static std::optional<std::string> Load(std::string_view id);
};

}  // namespace KvKit
