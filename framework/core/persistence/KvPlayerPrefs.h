#pragma once

#include "framework/core/persistence/IPlayerPrefs.h"

namespace KvKit {

// The app's preferences, from anywhere; the rules stand in IPlayerPrefs.h. Each is a row of the table KvUserPrefs.
//
//   KvPlayerPrefs::Set("notFirstSession", true);
class KvPlayerPrefs {
 public:
  static IPlayerPrefs& Instance();

  template <class T>
  static void Set(std::string_view id, const T& value) {
    Instance().Set(id, value);
  }
  template <class T>
  static auto Get(std::string_view id, const T& defaultValue) {
    return Instance().Get(id, defaultValue);
  }
  template <class T>
  static auto GetOrDefault(std::string_view id, const T& defaultValue) {
    return Instance().GetOrDefault(id, defaultValue);
  }
  static bool HasKey(std::string_view id) { return Instance().HasKey(id); }
  static void DeleteValue(std::string_view id) { Instance().DeleteValue(id); }
  static std::vector<KvUserPrefs> GetAllUserPrefs() { return Instance().GetAllUserPrefs(); }
};

}  // namespace KvKit
