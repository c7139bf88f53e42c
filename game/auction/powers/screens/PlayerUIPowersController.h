#pragma once

#include <string>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/auction/powers/screens/MaskedClock.h"
#include "game/characters/powers/screens/PowerImage.h"

namespace Gavelon {

enum class EnemyUIStates { Selected, NotSelected, Unavailable };

// What powers show on one player's panel: the cooldown of the player's own, the effects that hit the player, and
// whether "stop" can be aimed at the player. PowerView drives it. All of that ends with the lot.
class PlayerUIPowersController final : public Component {
 public:
  // Widget orders in the layer of the HUD. During the choice of a target, the rivals' panels rise over the touch area.
  static constexpr int TouchAreaOrder = 10, TargetOrder = 11, FeedbackOrder = 12;

  Ref<Object> cooldown;  // holds the next two
  Ref<PowerImage> powerIcon;
  Ref<MaskedClock> powerCooldownClock;
  Ref<Object> stopped;  // holds the next one
  Ref<MaskedClock> stopPowerEffectClock;
  Ref<Animator> calculatorEffect;
  Ref<Animator> stopEffect;
  Ref<Animator> selectionFrameAnimator;

  // The session id; empty until the panel has its player.
  void SetPlayerId(std::string id) { playerId = std::move(id); }
  const std::string& PlayerId() const { return playerId; }
  Vector2 ScreenCenter() const { return Panel().ScreenBounds().Center(); }

  void StartCooldown(const std::string& powerId, int cooldownTimeMs);
  void ShowCalculatorEffect() { untilLotEnds.Add(PlayCalculatorEffect()); }
  void ShowStopEffect(int durationMs);  // the explosion and the countdown
  void HideStopEffect() { stopped->SetActive(false); }

  void Select() { SetState(EnemyUIStates::Selected); }
  void Unselect() { SetState(EnemyUIStates::NotSelected); }
  void SetEnemyUnavailable() { SetState(EnemyUIStates::Unavailable); }
  void OnClick();

  void Created() override;

 private:
  Widget& Panel() const { return *GetObject().Parent()->GetWidget(); }
  Task<> PlayCalculatorEffect();
  void SetState(EnemyUIStates state);
  void ClearEffects();

  std::string playerId;
  EnemyUIStates currentState = EnemyUIStates::NotSelected;
  TaskGroup untilLotEnds;
};

// The effects cover what the panel has so far. The cooldown covers `powerSlot`, where the panel shows its player's
// power.
PlayerUIPowersController& AddPlayerPowers(Widget& panel, Widget& powerSlot);

}  // namespace Gavelon
