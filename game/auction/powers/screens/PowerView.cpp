#include "game/auction/powers/screens/PowerView.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/match/PowerUseSignals.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/powers/screens/PlayerUIPowersController.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/characters/powers/PowerConfig.h"

namespace Gavelon {

namespace {

// In seconds.
constexpr double ToCenter = 0.33, CalculatorStays = 1, BombStays = 0.66, ToTarget = 0.2, RefusalStays = 3;

const AnimatorController IconMotion{
    .States = {{.Name = "Start", .Length = ToCenter, .Next = "Armed", .Moves = {ScaleFrom(0.25f)}},
               {.Name = "Armed", .Length = 0.33, .Moves = {ShakeX(10)}, .Loop = MoveLoop::Again},
               {.Name = "Stop", .Length = Theme::Quick, .Next = "Gone", .Moves = {FadeTo(0), ScaleTo(1.3f)}},
               {.Name = "Gone"}}};

std::string GetPlayerName(std::string_view playerId) { return Room().GetPlayerDataById(playerId).PlayerName; }

// An effect may end while its icon is still in the air, and nothing would then take its result off the screen.
bool IsRunning(std::string_view powerId, std::string_view playerId) {
  return std::ranges::count(Room().GetPlayerDataById(playerId).Effects, powerId, &EffectState::id) > 0;
}

Tween Fly(Image& icon, Vector2 to, double seconds) {
  return TweenValue(icon, icon.ScreenPosition(), to, seconds, [&icon](Vector2 at) { icon.SetScreenPosition(at); });
}

void LogPowers(const PlayerData& player, size_t index, bool isLocal) {
  const std::string who =
      Format("[PowerView] {0}PlayerID={1} Index={2}", isLocal ? "Current " : "", player.PlayerId, index);
  for (const PowerState& power : player.Powers) KvDebug::Log(who + " have power PowerID=" + power.id);
  for (const EffectState& effect : player.Effects) KvDebug::Log(who + " have effect PowerID=" + effect.id);
}

void LogPowersOfAll() {
  size_t index = 0;
  for (const PlayerData& enemy : Room().GetEnemiesData()) LogPowers(enemy, index++, false);
  LogPowers(Room().GetLocalPlayerData(), index, true);
}

}  // namespace

void PowerView::MessageLine::SetShown(bool isShown) const {
  animator->ResetTrigger(isShown ? "Hide" : "Show");
  animator->SetTrigger(isShown ? "Show" : "Hide");
}

void PowerView::Started() {
  auto& signals = GameServices::GetService<SignalDispatcher>();
  StopPowerSelectionTouchArea->Clicked.Listen(*this,
                                              [&signals] { signals.Dispatch<PowerCancelTouchAreaClickedSignal>(); });
  signals.AddListener<OnLotFinishedSignal>(*this, [this] { feedback->GetObject().SetActive(false); });
  localPlayerId = Room().GetLocalPlayerData().PlayerId;
  FindSlots();
  LogPowersOfAll();

  auto& board = GameServices::GetService<SignalBoard>();
  board.Publish(PowerViewSignal{*this});  // last: the controller calls the view at once
  published = board.Look<PowerViewSignal>();
}

// The next lot's view may have taken its place on the board.
void PowerView::Destroyed() {
  if (auto* board = GameServices::FindService<SignalBoard>()) board->Unpublish(published);
}

void PowerView::FindSlots() {
  std::vector<Slot*> all;
  Match::GetInstance()->GetObject().CollectInChildren(all);
  for (Slot* slot : all) playerUiPowerControllers.emplace_back(*slot);
}

PowerView::Slot* PowerView::SlotOf(std::string_view playerId) const {
  for (const Ref<Slot>& slot : playerUiPowerControllers)
    if (slot->PlayerId() == playerId) return &*slot;
  return nullptr;
}

// ---- uses and effects ----

void PowerView::PlayPowerFeedback(const std::string& playerId, const std::string& powerId, int cooldownDurationMs) {
  if (!IsLocal(playerId))
    KvApp::Audio().PlaySound(powerId == StopPowerId ? "sfx_powers_opponents_use_bomb_at_player"
                                                    : "sfx_powers_opponents_use_calc");
  if (Slot* slot = SlotOf(playerId)) slot->StartCooldown(powerId, cooldownDurationMs);
  KvDebug::Log(Format("[PowerView] PlayerId={0} is activating a powerId={1} with cooldown={2}", playerId, powerId,
                      cooldownDurationMs));
}

Task<> PowerView::PlayerEffectFeedback(const std::string& sourcePlayerId, const std::string& targetPlayerId,
                                       const std::string& powerId, int durationMs, std::int64_t valueInt) {
  KvDebug::Log(
      Format("[PowerView] SourcePlayerId={0} is applying a powerId={1} to targetPlayerId={2} with "
             "durationMs={3}. ValueInt={4}",
             sourcePlayerId, powerId, targetPlayerId, durationMs, valueInt));
  Slot *source = SlotOf(sourcePlayerId), *target = SlotOf(targetPlayerId);
  if (!source || !target) return {};
  return powerId == StopPowerId ? StopFeedback(*source, *target, durationMs)
                                : CalculatorFeedback(*source, *target, valueInt);
}

Task<> PowerView::CalculatorFeedback(Ref<Slot> source, Ref<Slot> target, std::int64_t value) {
  const bool isMine = IsLocal(source->PlayerId());
  Localize(*powerInfo.text, isMine ? "PowerCalculatorState1" : "PowerCalculatorState3",
           GetPlayerName(source->PlayerId()));
  Image& icon = Launch(CalculatorPowerId, *source, "StartCalculator");
  co_await Seconds(ToCenter + CalculatorStays);
  Land(icon);
  target->ShowCalculatorEffect();
  if (!isMine || !IsRunning(CalculatorPowerId, target->PlayerId())) co_return;
  GameServices::GetService<SignalDispatcher>().Dispatch<CalculatorScanSignal>();
  Localize(*priceInfo.text, "PowerCalculatorState2", value);
  priceInfo.SetShown(true);
}

Task<> PowerView::StopFeedback(Ref<Slot> source, Ref<Slot> target, int durationMs) {
  SayWhoStopsWhom(source->PlayerId(), target->PlayerId());
  Image& icon = Launch(StopPowerId, *source, "StartBidBoom");
  co_await Seconds(ToCenter + BombStays);
  TweenTo(icon, icon.GetObject(), &Object::Scale, {0.4f, 0.4f, 1}, ToTarget);
  co_await Fly(icon, target->ScreenCenter(), ToTarget).SetEase(Ease::InQuad);
  Land(icon);
  if (!IsRunning(StopPowerId, target->PlayerId())) co_return;
  target->ShowStopEffect(durationMs);
  if (IsLocal(target->PlayerId())) bidButtonEffectAnimator->SetTrigger("Destroy");
  auctionUIAnimator->SetTrigger("Shake");
}

void PowerView::SayWhoStopsWhom(const std::string& sourceId, const std::string& targetId) {
  const std::string source = GetPlayerName(sourceId), target = GetPlayerName(targetId);
  if (IsLocal(targetId))
    Localize(*powerInfo.text, "PowerBidBoomState4", source);
  else if (IsLocal(sourceId))
    Localize(*powerInfo.text, "PowerBidBoomState5", target);
  else
    Localize(*powerInfo.text, "PowerBidBoomState2", source, target);
}

// Each use has an icon of its own, since two players may fire at once. The first line stays until the last has landed.
Image& PowerView::Launch(const std::string& powerId, const Slot& source, std::string_view introTrigger) {
  ++iconsInFlight;
  FXIntroAnimation->SetTrigger(introTrigger);
  powerInfo.SetShown(true);
  Image& icon = AddImage(*feedback, "Flying " + powerId, PowerIconKey(powerId)).Sized(340, 340);
  icon.GetObject().Add<Animator>(IconMotion).StateBegan.Listen(icon, [&icon](const std::string& state) {
    if (state == "Gone") icon.GetObject().Destroy();
  });
  icon.SetScreenPosition(source.ScreenCenter());
  Fly(icon, Center->ScreenPosition(), ToCenter);
  return icon;
}

void PowerView::Land(Image& icon) {
  icon.GetObject().Get<Animator>()->SetTrigger("Stop");
  if (--iconsInFlight == 0) powerInfo.SetShown(false);
}

void PowerView::RemoveEffectFeedback(const std::string& sourcePlayerId, const std::string& targetPlayerId,
                                     const std::string& powerId) {
  KvDebug::Log("[PowerView] targetPlayerId=" + targetPlayerId + " is no more affected by powerId=" + powerId);
  if (powerId == CalculatorPowerId && IsLocal(sourcePlayerId)) priceInfo.SetShown(false);
  if (powerId != StopPowerId) return;
  if (IsLocal(targetPlayerId)) bidButtonEffectAnimator->SetTrigger("Regen");
  // Its clock began when the bomb landed, and would outlast the effect.
  if (Slot* target = SlotOf(targetPlayerId)) target->HideStopEffect();
}

// ---- the choice of a target ----

void PowerView::ShowSelectBidBoomEnemyMessage() {
  Localize(*priceInfo.text, "PowerBidBoomState1");
  priceInfo.SetShown(true);
}

void PowerView::EnableEnemySelection(std::span<const std::string> affectedEnemiesIds) {
  StopPowerSelectionTouchArea->GetObject().SetActive(true);
  for (const Ref<Slot>& slot : playerUiPowerControllers) {
    if (IsLocal(slot->PlayerId())) continue;
    std::ranges::count(affectedEnemiesIds, slot->PlayerId()) > 0 ? slot->SetEnemyUnavailable() : slot->Select();
  }
}

void PowerView::DisableEnemySelection() {
  StopPowerSelectionTouchArea->GetObject().SetActive(false);
  for (const Ref<Slot>& slot : playerUiPowerControllers) slot->Unselect();
  priceInfo.SetShown(false);
}

Task<> PowerView::EnemyAffectedByPowerMessage() {
  Localize(*priceInfo.text, "PowerBidBoomState6");
  co_await Seconds(RefusalStays);
  Localize(*priceInfo.text, "PowerBidBoomState1");
}

}  // namespace Gavelon
