#pragma once

#include <memory>
#include <utility>

#include "framework/core/app/KvArguments.h"

namespace KvKit {

// Migrates stored data at each start: first the framework's, then the game's. A fixture is one migration step. Each
// runs once, in the order of versions; the preferences "KvFixVersion" and "GameFixVersion" hold the last one that
// succeeded. A new installation needs none. Saved games record the versions of their data.
class FixtureManager {
 public:
  // Null if the game has no fixtures.
  explicit FixtureManager(std::shared_ptr<IFixturesProvider> gameFixtures)
      : gameFixturesProvider(std::move(gameFixtures)) {}

  // False when a fixture has failed: the next start tries it again. A version without a fixture is a std::logic_error.
  bool RunFixtures();

  int GameFixtureVersion() const { return gameFixturesProvider ? gameFixturesProvider->TargetVersion() : 0; }
  static int KvFixtureVersion();

 private:
  std::shared_ptr<IFixturesProvider> gameFixturesProvider;
};

}  // namespace KvKit
