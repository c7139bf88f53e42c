#pragma once

#include <string>

#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Covers a button or a panel until a milestone unlocks its feature. Meanwhile it takes the taps, shakes, and names the
// level. The first time that the feature is seen unlocked, the padlock bursts; from then on the lock removes itself at
// once. So does the lock of a feature that no milestone lists.
//
//   AddFeatureLock(button, UnlockId::Catalog).featureIcon = icon;   // add it last, so that it covers the rest
//   AddFeatureLock(button).SetFeatureStringKey(power.id);           // the key may come later
class FeatureLockComponent final : public Component {
 public:
  std::string featureStringKey;  // an UnlockId or the id of a power, in any letter case
  Ref<Label> unlockLevelText;
  Ref<Animator> unlockAnimation;
  Ref<Button> button;
  Ref<Image> featureIcon;  // optional; tinted while the feature is locked
  Color customColor{0.55f, 0.55f, 0.55f, 1};
  Vector2 shakeAxis{18, 0};
  int vibrato = 20;
  float shakeDuration = 0.4f;

  void Started() override { InitializeComponent(); }
  // An inactive lock waits until it is shown. A lock keeps the key with which it was initialised.
  void SetFeatureStringKey(std::string key);

 private:
  void InitializeComponent();
  void AnimateShake();
  Task<> AnimateUnlock();
  void DestroyMe();

  bool isInitialized = false;
  Tween shakeAnimation;
};

// Adds a lock that is as large as the feature's widget, which should be at least 130 x 130.
FeatureLockComponent& AddFeatureLock(Widget& feature, std::string key = {});

}  // namespace Gavelon
