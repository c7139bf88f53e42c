#pragma once

#include <optional>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/progression/milestones/TrophySteps.h"
#include "game/progression/milestones/screens/LevelWidgets.h"

namespace Gavelon {

// The player's level in a star, and a bar that fills towards the next level: "180 / 250". It fills itself in, and shows
// the state before the pending trophies until a trophy sequence has played them (MilestoneAnimationTriggerUI.h). It
// doesn't follow the balances, because new trophies would then arrive before their animation.
//
//   AddTrophyBar(root).At(Anchor::Top, {0, -160}).Sized(640, TrophyBarHeight);
class MilestonesTrophiesBarUI final : public Widget {
 public:
  Ref<Slider> trophiesSlider;
  Ref<Label> sliderTxt;
  Ref<LevelStar> star;
  Ref<Animator> levelUpAnimator;
  Ref<Image> trophyIcon;  // where earned trophies fly to
  double sliderUpdateTime = 1;

  void Started() override;

  // Both read the balances. If the request fails, the bar keeps what it shows.
  Task<> Init();
  Task<> Refresh();  // leaves the level as it is, and does nothing while the bar is hidden

  void Show(const TrophyStep& standing);
  // Fills the bar. If the step reaches a level, the star then pops with its new number, and the bar starts anew.
  Task<> UpdateBar(TrophyStep step);

 private:
  Task<std::optional<TrophyStep>> ReadStanding();
  void ShowLevel(const LevelRange& level);
  void ShowTrophies(const LevelRange& level, float trophies);
  Task<> AnimateLevelUp(LevelRange level);
};

inline constexpr float TrophyBarHeight = 132;

// The bar may be given any width from about 420 up.
MilestonesTrophiesBarUI& AddTrophyBar(WidgetParent parent, std::string name = "TrophyBar");

}  // namespace Gavelon
