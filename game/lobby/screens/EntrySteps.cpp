#include "game/lobby/screens/EntrySteps.h"

#include "framework/core/signals/GameServices.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "game/progression/milestones/screens/MilestoneAnimationTriggerUI.h"

namespace Gavelon {

static Task<> TriggerTrophiesToHud(Ref<LobbyController> lobby) {
  if (!GameServices::GetService<MilestoneProgressionModel>().HasNewTrophies()) co_return;
  lobby->DisableLobbyLoading();
  co_await lobby->GetObject().GetInChildren<MilestoneAnimationTriggerUI>()->TriggerTrophiesToHud();
}

std::vector<EntryStep> LobbyEntrySteps() {
  return {
      {"trophies", TriggerTrophiesToHud},
  };
}

}  // namespace Gavelon
