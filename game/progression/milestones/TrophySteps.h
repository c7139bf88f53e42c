#pragma once

#include <vector>

#include "game/progression/milestones/MilestoneConfig.h"

// What a trophy bar shows, and the steps in which it shows a gain. With levels at 0, 100, 250 and 500 trophies, a gain
// from 80 to 300 takes three steps: 80 to 100 with a level-up, 100 to 250 with a level-up, and 250 to 300.
namespace Gavelon {

// Trophies that the server has counted already. The rank and the total are those after the gain.
struct TrophyGain {
  int NewTrophies = 0;
  int Rank = 0;
  int Trophies = 0;
};

// The trophy totals at which a level starts and ends.
struct LevelRange {
  int Rank = 0;
  int Start = 0;
  int End = 0;
  bool IsLast = false;  // it has no end, and its bar is always full

  float FillAt(float trophies) const;  // 0 to 1
};

// A rank beyond the configuration counts as the last one.
LevelRange LevelRangeOf(const MilestoneRepository& records, int rank);

// A movement of the bar within one level, from one total to another.
struct TrophyStep {
  LevelRange Level;
  int From = 0;
  int To = 0;
  const MilestoneConfig* Reached = nullptr;  // the next level, if the step ends there
};

// Where the bar stands until the gain has been shown: a step that doesn't move.
TrophyStep StandingBefore(const MilestoneRepository& records, const TrophyGain& gain);

// One step for each new level, and one for the trophies that remain, if any do. A loss has no steps.
std::vector<TrophyStep> PlanTrophySteps(const MilestoneRepository& records, const TrophyGain& gain);

}  // namespace Gavelon
