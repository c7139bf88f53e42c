#pragma once

#include <optional>
#include <vector>

#include "engine/motion/Animator.h"
#include "game/auction/results/screens/ResultsPlayerDataUI.h"

namespace Gavelon {

class MilestoneAnimationTriggerUI;

// The last screen of a match. It ranks the players by profit, plays the trophies that the local player has earned, and
// leads to the haul, or without winnings to the router. OK, and the back key with it, works once, after the trophies.
class ResultsController final : public Component {
 public:
  std::vector<Ref<ResultsPlayerDataUI>> playerResultsPanels;  // from the first place down
  Ref<Button> buttonOk;
  Ref<Animator> animator;
  Ref<MilestoneAnimationTriggerUI> milestoneAnimationTriggerUI;
  Ref<Image> gachaWin;        // the chest on the winner's panel
  Ref<Object> gachaSlotFull;  // the notice that it has no slot

  void Created() override;

 private:
  void ShowRows();
  void ReportEventResult();
  Task<> ShowWonChest();
  Task<> ShowLocalProgress();
  Task<> ShowLeaguePoints();
  Task<> ShowAnimationResults();
  void OnAnimationStep(const std::string& state);
  Task<> AskForHaul();
  void OnButtonOkClicked();

  std::vector<Results> rows;  // those that have a panel
  std::optional<int> localRow;
  bool hasWon = false;
  bool shouldOpenHaul = false;
};

void BuildResults(Object& root);

}  // namespace Gavelon
