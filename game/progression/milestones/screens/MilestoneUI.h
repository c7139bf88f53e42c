#pragma once

#include "engine/ui/Widgets.h"
#include "game/progression/milestones/MilestoneRules.h"

namespace Gavelon {

// The milestones screen, a sub-screen of the lobby: a road that winds upwards through all levels from the second on. It
// opens at the next level to reach, or at the newest one while its level-up hasn't been played.
class MilestoneUI final : public Component {
 public:
  Ref<Button> exitButton;
  Ref<ScrollView> scrollRect;
  Ref<Spinner> spinner;  // until the road is built

  void Started() override;

 private:
  Task<> BuildRoad();
  Widget& AddPanel(const Milestones& milestones, int rank, int activeRank);
  void SnapTo(const Widget& target);
  void ClosePopup();
};

void BuildMilestonesScreen(Object& root);

}  // namespace Gavelon
