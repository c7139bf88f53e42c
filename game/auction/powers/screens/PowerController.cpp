#include "game/auction/powers/screens/PowerController.h"

#include <algorithm>
#include <utility>

#include "engine/core/Waits.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/match/PowerUseSignals.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/powers/screens/PowerView.h"
#include "game/characters/powers/PowerConfig.h"

namespace Gavelon {

namespace {

SignalDispatcher& Signals() { return GameServices::GetService<SignalDispatcher>(); }

// Empty between the HUDs of two lots.
Ref<PowerView> View() {
  const auto signal = GameServices::GetService<SignalBoard>().Look<PowerViewSignal>();
  return signal ? signal->self : Ref<PowerView>();
}

const PowerConfig* FindPower(const std::string& powerId, const std::string& purpose) {
  const PowerConfig* power = GameServices::GetService<PowerRepository>().FindConfig(powerId);
  if (!power)
    KvDebug::LogWarning("[PowerController] Could not update " + purpose +
                        ". Power config not found. powerId=" + powerId);
  return power;
}

}  // namespace

void PowerController::Created() {
  SignalDispatcher& signals = Signals();
  signals.AddListener<PlayerPowersChangedSignal>(*this, [this](const auto& signal) { OnPowersChanged(signal); });
  signals.AddListener<PlayerEffectsChangedSignal>(*this, [this](const auto& signal) { OnEffectsChanged(signal); });
  signals.AddListener<PowerButtonClickedSignal>(*this, [this] { Fire(); });
  signals.AddListener<StopPowerEnemySelectedSignal>(
      *this, [this](const auto& tapped) { OnEnemySelected(tapped.enemyId, tapped.isAffectedByPower); });
  signals.AddListener<PowerCancelTouchAreaClickedSignal>(*this, [this] { CancelEnemySelection(); });
  signals.AddListener<OnLotFinishedSignal>(*this, [this] { OnLotFinished(); });
  signals.AddListener<OnAuctionFinishedSignal>(*this, [this] { OnAuctionFinished(); });
  GameServices::GetService<SignalBoard>().AddPublishListener<PowerViewSignal>(*this, [this] { ShowRunningEffects(); });
}

// ---- uses and cooldowns ----

void PowerController::OnPowersChanged(const PlayerPowersChangedSignal& signal) {
  for (const PowerState& state : signal.powers) {
    std::int64_t& expireTime = serverExpireTimes[signal.playerId][state.id];
    if (state.expiration == expireTime) continue;
    const PowerConfig* power = FindPower(state.id, "player power cooldown");
    if (!power) continue;
    expireTime = state.expiration;
    OnPowerUsed(signal.playerId, state.id, power->cooldownMs + power->durationMs);
  }
}

void PowerController::OnPowerUsed(const std::string& playerId, const std::string& powerId, int cooldownMs) {
  units.back().push_back({powerId, playerId});
  if (const auto view = View()) {
    view->PlayPowerFeedback(playerId, powerId, cooldownMs);
    untilLotEnds.Add(RunCooldown(playerId, cooldownMs));
  }
}

Task<> PowerController::RunCooldown(std::string playerId, int remainingMs) {
  const int wholeSeconds = remainingMs / 1000;  // as the player's clock counts
  co_await Seconds(wholeSeconds);
  Signals().Dispatch(CooldownFinishedSignal{std::move(playerId)});
}

// ---- effects ----

void PowerController::OnEffectsChanged(const PlayerEffectsChangedSignal& signal) {
  for (const EffectState& state : signal.effects) StartEffect(signal.playerId, state);
  RemoveEndedEffects(signal);
  if (isSelectingEnemies) RefreshEnemySelection();
}

void PowerController::StartEffect(const std::string& playerId, const EffectState& state) {
  RunningEffect& effect = playersRunningEffects[playerId].try_emplace(state.id, state.owner).first->second;
  const PowerConfig* power = FindPower(state.id, "player effect");
  const auto view = View();
  if (!power || !view || std::exchange(effect.animated, true)) return;
  untilLotEnds.Add(view->PlayerEffectFeedback(state.owner, playerId, state.id, power->durationMs, state.valueInt));
}

// After a restart or a lost connection, effects may have begun before the lot's HUD.
void PowerController::ShowRunningEffects() {
  playersRunningEffects.clear();
  std::vector<PlayerData> players = Room().GetEnemiesData();
  players.push_back(Room().GetLocalPlayerData());
  for (const PlayerData& player : players)
    for (const EffectState& state : player.Effects) StartEffect(player.PlayerId, state);
}

void PowerController::RemoveEndedEffects(const PlayerEffectsChangedSignal& signal) {
  std::erase_if(playersRunningEffects[signal.playerId], [&](const auto& entry) {
    const auto& [powerId, effect] = entry;
    if (std::ranges::count(signal.effects, powerId, &EffectState::id) > 0) return false;
    if (const auto view = View()) view->RemoveEffectFeedback(effect.sourcePlayerId, signal.playerId, powerId);
    return true;
  });
}

// ---- firing ----

void PowerController::Fire() {
  const std::vector<PowerState> powers = Room().GetLocalPlayerData().Powers;
  if (powers.empty()) return;
  powers[0].id == StopPowerId ? BeginEnemySelection() : Room().SendPower(powers[0].id);
}

void PowerController::BeginEnemySelection() {
  const auto view = View();
  if (!view) return;
  isSelectingEnemies = true;
  Signals().Dispatch<StopPowerEnemySelectionBeginSignal>();
  view->ShowSelectBidBoomEnemyMessage();
  RefreshEnemySelection();
}

void PowerController::RefreshEnemySelection() {
  std::vector<std::string> affected;
  for (const PlayerData& enemy : Room().GetEnemiesData())
    if (!enemy.Effects.empty()) affected.push_back(enemy.PlayerId);
  if (const auto view = View()) view->EnableEnemySelection(affected);
}

void PowerController::OnEnemySelected(const std::string& enemyId, bool isAffectedByPower) {
  if (!isAffectedByPower) {
    EndEnemySelection();
    Room().SendPower(StopPowerId, enemyId);
  } else if (const auto view = View()) {
    refusal.Stop();  // or it would cut the new message short
    refusal = view->EnemyAffectedByPowerMessage();
    untilLotEnds.Add(refusal);
  }
}

void PowerController::CancelEnemySelection() {
  EndEnemySelection();
  Signals().Dispatch<PowerCancelSignal>();
}

void PowerController::EndEnemySelection() {
  if (!std::exchange(isSelectingEnemies, false)) return;
  Signals().Dispatch<StopPowerEnemySelectionEndSignal>();
  if (const auto view = View()) view->DisableEnemySelection();
}

// ---- the ends of a lot and of the match ----

void PowerController::OnLotFinished() {
  untilLotEnds.StopAll();
  EndEnemySelection();
  units.emplace_back();
}

void PowerController::OnAuctionFinished() const {
  const IAuctionRoom& room = Room();
  GameServices::GetService<MatchAnalytics>().LogPowerUsed(units, room.GetLocalPlayerData().PlayerId, room.CityId(),
                                                          room.GetRoomId());
}

}  // namespace Gavelon
