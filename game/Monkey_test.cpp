#include "testing/Monkey.h"

#include <cstdlib>
#include <fmt/ranges.h>
#include <gtest/gtest.h>
#include <optional>

#include "engine/data/Text.h"

namespace Gavelon {
namespace {

// Two environment variables replay a failure. A third one prints the game's log and each action, to find a crash:
//
//   MONKEY_SEED=17 MONKEY_ACTIONS=2000 MONKEY_LOG=1 build/dev/game_tests --gtest_filter=Monkey.*
//
// tools/monkey runs many seeds.
std::optional<int> FromEnvironment(const char* name) {
  const char* value = std::getenv(name);
  return value ? Engine::ParseInt(value) : std::nullopt;
}

void PlayAsMonkey(int seed) {
  Testing::Monkey monkey(seed);
  monkey.IsTalkative = std::getenv("MONKEY_LOG");
  monkey.Play(FromEnvironment("MONKEY_ACTIONS").value_or(100));
  if (FromEnvironment("MONKEY_SEED")) fmt::print("Scenes: {}\n", fmt::join(monkey.SeenScenes(), " "));
}

TEST(Monkey, FindsAWayHomeAndLosesNothing) {
  if (const auto seed = FromEnvironment("MONKEY_SEED")) return PlayAsMonkey(*seed);
  for (const int seed : {1, 2, 3, 4}) PlayAsMonkey(seed);  // each kind of player
}

}  // namespace
}  // namespace Gavelon
