#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/progression/milestones/MilestoneConfig.h"

namespace Gavelon {

// One bend of the milestones' road: a level's star on the road, its distance sign, and its prizes beside them.
class MilestonePanelUI final : public Widget {
 public:
  Ref<Animator> statusAnimator;
  Ref<Stack> prizes;
  Ref<Label> distanceText;
  Ref<Widget> spinLightGroup;

  void Init(const MilestoneConfig& config);

  void SetActive() { statusAnimator->SetTrigger("Active"); }        // the next level to reach
  void SetCollected() { statusAnimator->SetTrigger("Collected"); }  // reached
  void SetOpen() { statusAnimator->SetTrigger("Open"); }            // still ahead

 private:
  void AddPrize(const RewardConfig& reward);
};

enum class RoadBend { Left, Right };

// The panel is named "Level 5" for rank 4.
MilestonePanelUI& AddMilestonePanel(WidgetParent road, int rank, RoadBend bend);

}  // namespace Gavelon
