/*
 * Brings stored data up to date by running numbered steps, for the framework and then for the
 * game. Run compares the version saved for a provider with its target and passes each version in
 * between to RunFixture. The game's steps start only when the framework's have all succeeded, so
 * they can rely on them.
 */
#include "framework/core/app/FixtureManager.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "engine/core/Console.h"
#include "framework/core/app/Install.h"
#include "framework/core/persistence/KvPlayerPrefs.h"

namespace KvKit {

namespace {

constexpr const char* Source = "FixtureRunner";

// An installation without a stored creation date counts as older than any that has one.
void SetCreationDate() {
  // A first run is left alone here: KvApp stores the current date for it after the fixtures.
  if (KvPlayerPrefs::HasKey(CREATION_DATE_PLAYER_PREFS) || Install::IsInstall()) return;
  KvPlayerPrefs::Set(CREATION_DATE_PLAYER_PREFS, DateTime());
}

class KvFixturesProvider final : public IFixturesProvider {
 public:
  int TargetVersion() const override { return 1; }
  Fixtures GetFixturesByVersion() override { return {{1, SetCreationDate}}; }
};

bool RunFixture(int version, const IFixturesProvider::Fixtures& fixtures, const std::string& providerIdentifier) {
  const auto fixture = fixtures.find(version);
  // This check and the next stand outside the try block, so a gap in the versions or an empty
  // function raises an exception instead of counting as a failed step.
  if (fixture == fixtures.end())
    throw std::logic_error(Format("[{0}] Missing fixture method. Version: {1}", Source, version));
  if (!fixture->second)
    throw std::logic_error(Format("[{0}] Fixture method cannot be null. Version: {1}", Source, version));
  try {
    fixture->second();
    return true;
  } catch (...) {
    KvDebug::LogError(Format("Error executing fixture for version {0} of {1}. Error: {2}", version, providerIdentifier,
                             Describe(std::current_exception())),
                      Source);
    return false;
  }
}

bool Run(IFixturesProvider& fixtureProvider, const std::string& providerIdentifier) {
  const auto fixtures = fixtureProvider.GetFixturesByVersion();
  const std::string key = providerIdentifier + "FixVersion";
  // Without a saved version there is nothing to migrate, so the target is stored at once: with a
  // target of 3, only version 4 and later will ever run here.
  if (!KvPlayerPrefs::HasKey(key)) {
    KvDebug::Log(Format("No saved version for {0}. Skipping fixtures", providerIdentifier), Source);
    KvPlayerPrefs::Set(key, fixtureProvider.TargetVersion());
    return true;
  }

  // A negative saved value counts as 0, so that the loop never asks for a version below 1.
  const int saved = std::max(0, KvPlayerPrefs::GetOrDefault(key, 0));
  KvDebug::Log(Format("Running {0} fixtures from version {1} to {2}.", providerIdentifier, saved,
                      fixtureProvider.TargetVersion()),
               Source);
  for (int version = saved + 1; version <= fixtureProvider.TargetVersion(); ++version) {
    if (!RunFixture(version, fixtures, providerIdentifier)) return false;
    // Saved after each step, so that a finished one isn't repeated. From version 1 to 4, if 2
    // succeeds and 3 fails, 2 stays stored and the next start begins with 3.
    KvPlayerPrefs::Set(key, version);
    KvDebug::Log(Format("fixture {0} of {1} ran successfully", version, providerIdentifier), Source);
  }
  return true;
}

}  // namespace

int FixtureManager::KvFixtureVersion() { return KvFixturesProvider().TargetVersion(); }

bool FixtureManager::RunFixtures() {
  KvFixturesProvider kvFixtureProvider;
  if (!Run(kvFixtureProvider, "Kv")) {
    KvDebug::LogWarning("[FixtureManager] Kv Library fixtures failed.");
    return false;
  }
  if (gameFixturesProvider && !Run(*gameFixturesProvider, "Game")) {
    KvDebug::LogWarning("[FixtureManager] game fixtures failed.");
    return false;
  }
  return true;
}

}  // namespace KvKit
