#include "framework/core/async/BackOff.h"

#include <gtest/gtest.h>
#include <vector>

#include "engine/core/Clock.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

Task<> Fail(int times, std::vector<double>& attempts) {
  for (BackOff pause(0.5); times > 0; --times) {
    attempts.push_back(System<Clock>().RealTime());
    co_await pause.Next();
  }
}

TEST(BackOff, PausesGrowUntilTheyAreHalfAMinute) {
  Testing::Stage stage;
  std::vector<double> attempts;
  stage.Await(Fail(10, attempts), 300);
  std::vector<int> pauses;
  for (size_t i = 1; i < attempts.size(); ++i) pauses.push_back(int(attempts[i] - attempts[i - 1]));
  EXPECT_EQ(pauses, (std::vector{0, 1, 2, 4, 8, 16, 30, 30, 30}));
}

}  // namespace
}  // namespace KvKit
