#pragma once

#include "engine/motion/Animator.h"
#include "game/auction/lots/LotSignals.h"
#include "game/auction/results/screens/LotOwnerCollectUI.h"

namespace Gavelon {

// The panel over a won lot while the player collects it. Each item gets a card and puts a box on the hand truck. When
// the lot is empty, the panel sets its value against its price. It only follows the signals of LotSignals.h and
// CollectSignals.h; the sequence that opens and closes it is in CollectSequence.h.
class CollectUI final : public Component {
 public:
  static constexpr double ExitSeconds = 0.3;

  Ref<LotOwnerCollectUI> lotOwnerCollectUi;
  Ref<Object> topBanner;
  Ref<Object> dock;          // what stands at the lower edge: the owner, the junk's price, the hand truck, "Skip"
  Ref<Widget> runningTotal;  // where the cards fly
  Ref<Object> cards;
  Ref<Animator> animator;  // "results", "profit", "loss"
  Ref<Animator> boxes;     // "box01" to "box04"
  Ref<Label> junkSoldText;
  Ref<Label> junkSoldValueText;
  Ref<Label> resultAnimationEstimatedValueText;
  Ref<Label> resultAnimationPaidText;
  double secondsBetweenBoxes = 0.2;

  void Enabled() override;
  void InitCollectUI(int lotIndex) { lotOwnerCollectUi->UpdateResults(lotIndex); }
  void PlayExit() { animator->SetTrigger("Exit"); }

 private:
  void OnItemCollect(const OnCollectItemSignal& signal);
  void ShowCard(const OnCollectItemSignal& signal);
  void AddJunk(int price);
  Task<> PlayCollectAnimations();
  Task<> OnCollectFinish(int lotIndex);
  void TriggerProfit();
  void TriggerLoss();

  int collectedItems = 0;
  int animatedItems = 0;  // those whose box has been put on the hand truck
  int totalJunkPrice = 0;
  Task<> playingCollectAnimation;
};

void BuildCollectUI(Object& root);

}  // namespace Gavelon
