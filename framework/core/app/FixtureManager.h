#pragma once

#include <memory>
#include <utility>

#include "framework/core/app/KvArguments.h"

namespace KvKit {

// Brings stored data up to date at each start: the framework's own, then the game's. Each fixture runs once, in the
// order of their versions; the preference "KvFixVersion" or "GameFixVersion" remembers the last one that succeeded. New
// data is up to date already. Saved games name the versions that their data has reached.
class FixtureManager {
 public:
  // A game without fixtures gives none.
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
