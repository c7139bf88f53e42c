#pragma once

#include <optional>

#include "engine/core/Component.h"
#include "framework/services/saves/CloudSaveConflictResult.h"
#include "framework/services/saves/SaveFile.h"

namespace KvKit {

// Lets the player resolve a conflict between two saves. A screen listens to the events, and its buttons call the three
// choices; CloudSaveConflictScreen.h has a ready one. If the solver is destroyed, a waiting request is cancelled.
class CloudSaveConflictManualSolver final : public Component {
 public:
  // Each request raises both, in this order. The arguments are the local and the remote save.
  Event<const SaveFileHeader&, const SaveFileHeader&> ShowSaveInformationRequested;
  Event<> ShowPopupRequested;

  // An earlier request that is still waiting fails.
  Task<CloudSaveConflictResult> RequestSolution(const SaveFileHeader& local, const SaveFileHeader& remote);

  // Only the first choice of a request counts.
  void Cancel() { Resolve(CloudSaveConflictSolution::Cancel); }
  void SelectLocal() { Resolve(CloudSaveConflictSolution::Local); }
  void SelectRemote() { Resolve(CloudSaveConflictSolution::Remote); }

  void Destroyed() override { request.reset(); }

 private:
  void Resolve(CloudSaveConflictSolution solution);

  std::optional<Completion<CloudSaveConflictResult>> request;
};

}  // namespace KvKit
