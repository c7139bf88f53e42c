#include "game/progression/milestones/TrophySteps.h"

#include <gtest/gtest.h>

#include "engine/data/Format.h"

namespace Gavelon {
namespace {

TEST(TrophySteps, LeadThroughEveryNewLevel) {
  MilestoneRepository records;
  int rank = 0;
  for (int trophies : {0, 100, 250, 500}) records.AddConfig({.rank = rank++, .trophies = trophies});

  const struct {
    TrophyGain gain;
    std::string steps;  // "rank: from-to", and the rank that the step reaches
  } cases[] = {
      {{220, 2, 300}, "0: 80-100 >1; 1: 100-250 >2; 2: 250-300; "},
      {{40, 1, 180}, "1: 140-180; "},
      {{70, 2, 250}, "1: 180-250 >2; "},              // ends exactly on a level
      {{30, 2, 280}, "2: 250-280; "},                 // starts exactly on one
      {{60, 3, 540}, "2: 480-500 >3; 3: 500-540; "},  // reaches the last level
      {{60, 3, 700}, "3: 640-700; "},                 // has had it before
      {{60, 9, 540}, "2: 480-500 >3; 3: 500-540; "},  // the server knows more ranks
      {{90, 0, 50}, "0: 0-50; "},                     // more are pending than the player has
      {{0, 1, 180}, ""},
      {{-3, 1, 95}, ""},  // a loss is no level-up, even below the start of the level
  };
  for (const auto& [gain, expected] : cases) {
    std::string steps;
    for (const TrophyStep& step : PlanTrophySteps(records, gain))
      steps += Format("{0}: {1}-{2}{3}; ", step.Level.Rank, step.From, step.To,
                      step.Reached ? Format(" >{0}", step.Reached->rank) : "");
    EXPECT_EQ(steps, expected);
  }
}

}  // namespace
}  // namespace Gavelon
