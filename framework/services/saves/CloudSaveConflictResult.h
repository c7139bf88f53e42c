#pragma once

#include "framework/KvKit.h"

namespace KvKit {

enum class CloudSaveConflictSolution {
  Cancel = 0,  // the sync fails
  Local = 1,   // this device's state is uploaded
  Remote = 2,  // the stored save is restored
  Ignore = 3,  // both stay as they are
};

// Which of two saves a sync keeps.
struct CloudSaveConflictResult {
  CloudSaveConflictSolution Solution = CloudSaveConflictSolution::Cancel;
  bool SolutionByUser = false;  // the player chose, not a rule of the game
};

}  // namespace KvKit
