/*
 * Finds out once per run whether this is the first start, and then marks the installation as used.
 */
#include "framework/core/app/Install.h"

#include "engine/core/Runtime.h"
#include "framework/core/persistence/KvPlayerPrefs.h"

namespace KvKit {

namespace {

struct FirstRun {
  static constexpr bool IsSystem = true;

  FirstRun() {
    KvDebug::Log(Format("Install initialized. Is New Installation? {0}", isInstall));
    KvPlayerPrefs::Set(Install::NOT_FIRST_SESSION_PLAYER_PREFS, true);
  }
  // Member initialisers run before the constructor's body, so this reads the preference before the
  // body sets it to true.
  const bool isInstall = !KvPlayerPrefs::GetOrDefault(Install::NOT_FIRST_SESSION_PLAYER_PREFS, false);
};

}  // namespace

bool Install::IsInstall() { return System<FirstRun>().isInstall; }

}  // namespace KvKit
