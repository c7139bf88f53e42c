#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "game/auction/match/MatchAnalytics.h"
#include "game/auction/room/AuctionSignals.h"

namespace Gavelon {

class PowerView;

// The powers of one match. The server decides what a power does; this component turns the player's taps into commands,
// turns changes of the room into feedback and cooldowns, and counts the uses of each lot.
//
//   PowerButtonUI → (the choice of a target) → the room → PowerView → each player's PlayerUIPowersController
//
// It lives as long as the match. The view and the button come and go with each lot's HUD; without a view, a use is only
// counted, and its effect waits for the next view. Only the player's first power is ever fired.
class PowerController final : public Component {
 public:
  void Created() override;

 private:
  struct RunningEffect {
    std::string sourcePlayerId;
    bool animated = false;
  };
  template <class T>
  using ById = std::map<std::string, T>;

  void OnPowersChanged(const PlayerPowersChangedSignal& signal);
  void OnPowerUsed(const std::string& playerId, const std::string& powerId, int cooldownMs);
  Task<> RunCooldown(std::string playerId, int remainingMs);
  void OnEffectsChanged(const PlayerEffectsChangedSignal& signal);
  void StartEffect(const std::string& playerId, const EffectState& state);
  void ShowRunningEffects();
  void RemoveEndedEffects(const PlayerEffectsChangedSignal& signal);

  void Fire();
  void BeginEnemySelection();
  void RefreshEnemySelection();
  void OnEnemySelected(const std::string& enemyId, bool isAffectedByPower);
  void CancelEnemySelection();
  void EndEnemySelection();

  void OnLotFinished();
  void OnAuctionFinished() const;

  // By player, then by power. A new expiration means that the power was used.
  ById<ById<std::int64_t>> serverExpireTimes;
  ById<ById<RunningEffect>> playersRunningEffects;
  std::vector<std::vector<PowersConsumed>> units{1};  // the uses of each lot
  TaskGroup untilLotEnds;
  Task<> refusal;  // the message that a rival can't be chosen
  bool isSelectingEnemies = false;
};

}  // namespace Gavelon
