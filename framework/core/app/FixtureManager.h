#pragma once

#include <string>

#include "framework/core/app/KvArguments.h"
#include "framework/core/persistence/IPlayerPrefs.h"

namespace KvKit {

// Brings stored data up to date: runs each fixture of a provider once, in the order of their versions, and remembers
// the last one that succeeded. New data is up to date already.
class FixtureRunner {
 public:
  static constexpr const char* FIXTURE_VERSION_PLAYER_PREF_SUFFIX = "FixVersion";

  explicit FixtureRunner(IPlayerPrefs& preferences) : playerPrefs(preferences) {}

  // False when a fixture has failed: the next start tries it again. A version without a fixture is a std::logic_error.
  bool Run(IFixturesProvider& fixtureProvider, const std::string& providerIdentifier);

 private:
  bool RunFixture(int version, const IFixturesProvider::Fixtures& fixtures, const std::string& providerIdentifier);

  IPlayerPrefs& playerPrefs;
};

// The framework's own fixtures.
class KvFixturesProvider final : public IFixturesProvider {
 public:
  int TargetVersion() const override { return 1; }
  Fixtures GetFixturesByVersion() override;
};

// Runs the framework's fixtures, then the game's. Saved games name the versions that their data has reached.
class FixtureManager {
 public:
  static constexpr const char* GAME_FIXTURE_IDENTIFIER = "Game";
  static constexpr const char* KV_FIXTURE_IDENTIFIER = "Kv";

  // A game without fixtures gives none.
  FixtureManager(FixtureRunner runner, std::shared_ptr<IFixturesProvider> gameFixtures)
      : fixtureRunner(runner), gameFixturesProvider(std::move(gameFixtures)) {}

  bool RunFixtures();

  int GameFixtureVersion() const { return gameFixturesProvider ? gameFixturesProvider->TargetVersion() : 0; }
  int KvFixtureVersion() const { return kvFixtureProvider.TargetVersion(); }

 private:
  FixtureRunner fixtureRunner;
  std::shared_ptr<IFixturesProvider> gameFixturesProvider;
  KvFixturesProvider kvFixtureProvider;
};

}  // namespace KvKit
