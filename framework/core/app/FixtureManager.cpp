#include "framework/core/app/FixtureManager.h"

#include <algorithm>

#include "engine/core/Console.h"
#include "framework/core/app/Install.h"
#include "framework/core/persistence/KvPlayerPrefs.h"

namespace KvKit {

namespace {

constexpr const char* runnerName = "FixtureRunner";

// Installations from before the date was stored are older than any real one.
void SetCreationDate() {
  if (KvPlayerPrefs::HasKey(CREATION_DATE_PLAYER_PREFS) || Install::IsInstall()) return;
  KvPlayerPrefs::Set(CREATION_DATE_PLAYER_PREFS, DateTime());
}

}  // namespace

bool FixtureRunner::Run(IFixturesProvider& fixtureProvider, const std::string& providerIdentifier) {
  const auto fixtures = fixtureProvider.GetFixturesByVersion();
  const std::string key = providerIdentifier + FIXTURE_VERSION_PLAYER_PREF_SUFFIX;
  if (!playerPrefs.HasKey(key)) {
    KvDebug::Log(Format("No saved version for {0}. Skipping fixtures", providerIdentifier), runnerName);
    playerPrefs.Set(key, fixtureProvider.TargetVersion());
    return true;
  }

  const int saved = std::max(0, playerPrefs.GetOrDefault(key, 0));
  KvDebug::Log(Format("Running {0} fixtures from version {1} to {2}.", providerIdentifier, saved,
                      fixtureProvider.TargetVersion()),
               runnerName);
  for (int version = saved + 1; version <= fixtureProvider.TargetVersion(); ++version) {
    if (!RunFixture(version, fixtures, providerIdentifier)) return false;
    playerPrefs.Set(key, version);
    KvDebug::Log(Format("fixture {0} of {1} ran successfully", version, providerIdentifier), runnerName);
  }
  return true;
}

bool FixtureRunner::RunFixture(int version, const IFixturesProvider::Fixtures& fixtures,
                               const std::string& providerIdentifier) {
  const auto fixture = fixtures.find(version);
  if (fixture == fixtures.end())
    throw std::logic_error(Format("[{0}] Missing fixture method. Version: {1}", runnerName, version));
  if (!fixture->second)
    throw std::logic_error(Format("[{0}] Fixture method cannot be null. Version: {1}", runnerName, version));
  try {
    fixture->second();
    return true;
  } catch (...) {
    KvDebug::LogError(Format("Error executing fixture for version {0} of {1}. Error: {2}", version, providerIdentifier,
                             Describe(std::current_exception())),
                      runnerName);
    return false;
  }
}

IFixturesProvider::Fixtures KvFixturesProvider::GetFixturesByVersion() { return {{1, SetCreationDate}}; }

bool FixtureManager::RunFixtures() {
  if (!fixtureRunner.Run(kvFixtureProvider, KV_FIXTURE_IDENTIFIER)) {
    KvDebug::LogWarning("[FixtureManager] Kv Library fixtures failed.");
    return false;
  }
  if (gameFixturesProvider && !fixtureRunner.Run(*gameFixturesProvider, GAME_FIXTURE_IDENTIFIER)) {
    KvDebug::LogWarning("[FixtureManager] game fixtures failed.");
    return false;
  }
  return true;
}

}  // namespace KvKit
