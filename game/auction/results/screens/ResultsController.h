#pragma once

#include <optional>
#include <vector>

#include "engine/motion/Animator.h"
#include "game/auction/results/screens/ResultsPlayerDataUI.h"

namespace Gavelon {

class MilestoneAnimationTriggerUI;

// The last screen of a match. It ranks the players by profit, plays the trophies that the local player has earned, and
// leads to the router. OK, and the back key with it, works once, after the trophies.
class ResultsController final : public Component {
 public:
  std::vector<Ref<ResultsPlayerDataUI>> playerResultsPanels;  // from the first place down
  Ref<Button> buttonOk;
  Ref<Animator> animator;
  Ref<MilestoneAnimationTriggerUI> milestoneAnimationTriggerUI;
  // On the winner's panel: a chest, or that there was no slot for it.
  Ref<Object> gachaWin;
  Ref<Object> gachaSlotFull;

  void Created() override;

 private:
  void ShowRows();
  void ReportEventResult();
  Task<> ShowLocalProgress();
  Task<> ShowLeaguePoints();
  Task<> ShowChest();
  Task<> ShowAnimationResults();
  void OnAnimationStep(const std::string& state);
  void OnButtonOkClicked();

  std::vector<Results> rows;  // those that have a panel
  std::optional<int> localRow;
};

void BuildResults(Object& root);

}  // namespace Gavelon
