#pragma once

#include "engine/core/Scenes.h"
#include "framework/services/saves/CloudSaveConflictManualSolver.h"

namespace KvKit {

// A solver that opens the default conflict screen for each request, as a popup over its scene.
//
//   Task<CloudSaveConflictResult> MySaveManager::ResolveSaveConflict(const SaveFile& local, const SaveFile& remote) {
//     if (!solver) solver = Instantiate(CloudSaveConflictScreen).Get<CloudSaveConflictManualSolver>();  // a Ref
//     return solver->RequestSolution(local.Header, remote.Header);
//   }
extern const Template CloudSaveConflictScreen;

}  // namespace KvKit
