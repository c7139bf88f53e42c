#pragma once

#include "engine/ui/Widgets.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/progression/milestones/MilestoneConfig.h"

namespace Gavelon {

// The record of the level-up popup. Without it, the popup shows the player's current level.
struct MilestoneAchievedUIOpenSignal {
  const MilestoneConfig* Milestone = nullptr;
  bool ShowOnboarding = false;  // it belongs to the tutorial's auction
};

// The level-up popup: the new level, the features and cities that it unlocks, and its rewards. The server has granted
// them already, so collecting only closes the popup.
class MilestoneAchievedUI final : public BasicPopup {
 public:
  Ref<Label> rankText;
  Ref<Widget> unlockArea;
  Ref<Stack> unlockPrizesContainer;
  Ref<Widget> rewardArea;
  Ref<Stack> rewardPrizesContainer;
  Ref<Widget> confettiOrigin;
  Ref<Widget> onboardingObject;  // the tutorial's hint

  void Created() override { Open(); }

 private:
  Task<> DoClose() override;
  Task<> Open();
  void InitUnlockArea(const MilestoneConfig& milestone);
  void InitRewardArea(const MilestoneConfig& milestone);
  Task<> Celebrate();

  bool isOnboarding = false;
};

void BuildMilestoneAchievedPopup(Object& root);

}  // namespace Gavelon
