#pragma once

#include <vector>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/core/screens/AnimatedUICounter.h"

namespace Gavelon {

// How many bundles of banknotes stand for an amount. It grows with the square root, so that a fortune fits too.
int BundleCountOf(int money);

// The pile of each bundle: the piles are filled one after the other, in these proportions.
std::vector<int> PilesOf(int bundles, const std::vector<float>& proportions);

// How many bundles of each value make up the amount, the most valuable ones first. The values are above 0.
std::vector<int> CountByValue(int money, std::vector<int> values);

// An amount of money as piles of banknotes, which fly in, stand for a second and leave.
//
//   AddMoneyStacks(root).ResetMoney(1250);
class MoneyStacksCanvasController final : public Component {
 public:
  Ref<Widget> stacksRoot;
  Ref<Animator> animator;
  Ref<AnimatedUICounter> valueCounter;
  std::vector<float> pileProportions{2, 3, 1};

  // Replaces the piles that are shown.
  void ResetMoney(int moneyValue);

 private:
  void AddBundle(int index, int count, int pile, int layer);
  Task<> HideAfter(double seconds);

  Task<> hiding;
};

MoneyStacksCanvasController& AddMoneyStacks(WidgetParent root);

}  // namespace Gavelon
