#pragma once

#include "engine/core/Lock.h"
#include "game/progression/milestones/screens/MilestonesTrophiesBarUI.h"

namespace Gavelon {

class TrophiesAnimationUI;

// The trophy sequence of a screen: earned trophies fly to the bar, the bar fills, and the level-up popup opens for each
// level that it reaches.
//
//   screen.trophies = AddTrophySequence(root, AddTrophyBar(root).At(Anchor::Top, {0, -160}));
//   co_await trophies->TriggerTrophiesToHud();   // plays the pending trophies of the last match
//
// It also plays them on ProgressionTrophiesRankEarnedSignal, after a sale.
//
// Rules:
// - Sequences take turns.
// - A sequence doesn't throw. It logs a failure and ends, and what is still pending plays the next time.
// - A level's trophies are pending until the player has closed its popup, also over a kill.
class MilestoneAnimationTriggerUI final : public Component {
 public:
  Ref<MilestonesTrophiesBarUI> milestonesHudBarUI;
  Ref<MilestonesTrophiesBarUI> milestonesTrophiesBarUi;  // optional: a second bar, which moves with the first
  Ref<TrophiesAnimationUI> trophiesAnimationUI;
  bool isOnboarding = false;  // after the tutorial's match

  void Created() override;
  void Update() override;

  Task<> TriggerTrophiesToHud();
  bool IsPlaying() const { return sequences > 0; }

  // Call it when the screen is shown again: see MilestonesTrophiesBarUI::Refresh.
  void Refresh();

 private:
  Task<> AnimateTrophiesToHud(TrophyGain gain);
  Task<> UpdateBars(TrophyStep step);
  Task<> ShowMilestoneAchievedPopup(const MilestoneConfig* milestone);
  Task<> PresentUnlocks(const MilestoneConfig* milestone);
  void ForEachBar(auto action);

  Lock turn;
  int sequences = 0;  // the one that plays, and those that wait
};

// Adds the sequence, and the trophies that fly to the bar, to the root of a scene.
MilestoneAnimationTriggerUI& AddTrophySequence(Object& root, MilestonesTrophiesBarUI& bar);

}  // namespace Gavelon
