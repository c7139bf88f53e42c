#include "framework/services/saves/CloudSaveConflictManualSolver.h"

#include "framework/core/logging/KvDebug.h"
#include "framework/core/logging/KvException.h"

namespace KvKit {

static constexpr const char* Source = "CloudSaveConflictManualSolver";

Task<CloudSaveConflictResult> CloudSaveConflictManualSolver::RequestSolution(const SaveFileHeader& local,
                                                                             const SaveFileHeader& remote) {
  KvDebug::Log("Requesting Solution", Source);
  if (request)
    request->Fail(std::make_exception_ptr(
        KvException("Requested another solution. Previous promise is being rejected.", KvStatusCode::ERROR_OPERATION)));
  const Task<CloudSaveConflictResult> solution = request.emplace().Task();
  ShowSaveInformationRequested(local, remote);
  ShowPopupRequested();
  return solution;
}

void CloudSaveConflictManualSolver::Resolve(CloudSaveConflictSolution solution) {
  if (!request)
    return KvDebug::LogError("Promise was not set. Call the 'RequestSolution' method before any action.", Source);
  if (request->IsFinished()) return KvDebug::LogError("Cannot resolve the conflict twice.", Source);
  request->Complete(CloudSaveConflictResult{.Solution = solution, .SolutionByUser = true});
}

}  // namespace KvKit
