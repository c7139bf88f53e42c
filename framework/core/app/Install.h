#pragma once

#include "framework/KvKit.h"

namespace KvKit {

// The preference with the date of the first start.
inline constexpr const char* CREATION_DATE_PLAYER_PREFS = "kv_creation_date";

class Install {
 public:
  static constexpr const char* NOT_FIRST_SESSION_PLAYER_PREFS = "notFirstSession";

  // Whether the app runs for the first time since it was installed. The result doesn't change until the app quits.
  static bool IsInstall();
};

}  // namespace KvKit
