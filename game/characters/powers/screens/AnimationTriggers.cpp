#include "game/characters/powers/screens/AnimationTriggers.h"

namespace Gavelon {

void AnimationTrigger_FX::SetTrigger(std::string_view name) {
  if (auto* animator = GetObject().Get<Animator>()) animator->SetTrigger(name);
}

void AnimationTrigger_FX::PlayFX(int index) {
  StopFX(index);
  SetBurstsActive(index, true);
}

void AnimationTrigger_FX::SetBurstsActive(int index, bool active) {
  for (const auto& burst : FXList.at(index)->Children()) burst->SetActive(active);
}

void AnimationTriggers::SetTargetOponent(bool status) {
  for (const Slot& slot : slots) slot.targetSelector->SetTrigger(status ? "Select" : "Unselect");
  if (status) messageHolder->SetTrigger("Show");
}

void AnimationTriggers::BidBombAnimation() {
  powerFx->SetTrigger("StartBidBoom");
  bidBoomFx->SetTrigger("Start");
  slots.at(sourcePlayer).powerCoolDown->Style.fillAmount = 0;
  TargetExplode();
}

void AnimationTriggers::TargetExplode() {
  const Slot& target = slots.at(targetPlayer);
  target.explosionFx->SetTrigger("Explode");
  shakeUI->SetTrigger("Shake");
  target.bidBoomFrameStatus->SetTrigger("Show");
  target.bidBoomFrameCoolDown->Style.fillAmount = 0;
  if (targetPlayer == 0) destroyBidButton->SetTrigger("Destroy");
}

void AnimationTriggers::CalculatorAnimation() {
  powerFx->SetTrigger("StartCalculator");
  calculatorFx->SetTrigger("Start");
  slots.at(sourcePlayer).powerCoolDown->Style.fillAmount = 0;
  if (sourcePlayer != 0) return;
  mathScan->SetTrigger("Scan");
  messageHolder->SetTrigger("Show");
}

}  // namespace Gavelon
