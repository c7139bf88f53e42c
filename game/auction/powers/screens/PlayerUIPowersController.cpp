#include "game/auction/powers/screens/PlayerUIPowersController.h"

#include "engine/core/Waits.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/match/PowerUseSignals.h"
#include "game/auction/room/AuctionSignals.h"

namespace Gavelon {

namespace {

constexpr double CalculatorEffectSeconds = 2.5;

const AnimatorController CalculatorMotion{
    .States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
               {.Name = "Show", .Length = Theme::Smooth, .Next = "Adding", .Moves = {FadeFrom(1), ScaleFrom(0)}},
               {.Name = "Adding", .Length = 0.5, .Moves = {ShakeY(5)}, .Loop = MoveLoop::Again},
               {.Name = "Hide", .Length = Theme::Quick, .Moves = {FadeTo(0)}}}};

const AnimatorController ExplosionMotion{.States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
                                                    {.Name = "Explode",
                                                     .Length = 0.55,
                                                     .Next = "Hidden",
                                                     .Moves = {ScaleFrom(0.3f, 1.2f), FadeFrom(1, 0, Ease::InCirc)}}}};

const AnimatorController FrameMotion{
    .States = {{.Name = "Unselect", .Moves = {FadeTo(0)}},
               {.Name = "Select",
                .Length = 0.4,
                .Moves = {FadeFrom(1), ScaleFrom(0.9f, 1.1f, Ease::InOutSine).Of("Crosshair")},
                .Loop = MoveLoop::BackAndForth}}};

// Shows `holder` for as long as the clock in it runs.
void RunClock(Object& holder, MaskedClock& clock, int timeMs, float endValue) {
  holder.SetActive(true);
  clock.StartCountDown(timeMs, endValue).OnComplete([&holder] { holder.SetActive(false); }).Play();
}

}  // namespace

void PlayerUIPowersController::Created() {
  GameServices::GetService<SignalDispatcher>().AddListener<OnLotFinishedSignal>(*this, [this] { ClearEffects(); });
}

void PlayerUIPowersController::ClearEffects() {
  untilLotEnds.StopAll();
  calculatorEffect->SetTrigger("Hide");
  cooldown->SetActive(false);
  HideStopEffect();
}

void PlayerUIPowersController::StartCooldown(const std::string& powerId, int cooldownTimeMs) {
  powerIcon->LoadPowerAsset(powerId);
  RunClock(*cooldown, *powerCooldownClock, cooldownTimeMs, 1);
}

Task<> PlayerUIPowersController::PlayCalculatorEffect() {
  calculatorEffect->SetTrigger("Show");
  co_await Seconds(CalculatorEffectSeconds);
  calculatorEffect->SetTrigger("Hide");
}

void PlayerUIPowersController::ShowStopEffect(int durationMs) {
  stopEffect->SetTrigger("Explode");
  PlayBurst(*this, "Particles/spark", Bursts::Sparks);
  RunClock(*stopped, *stopPowerEffectClock, durationMs, 0);
}

// ---- the choice of a target ----

void PlayerUIPowersController::SetState(EnemyUIStates state) {
  currentState = state;
  const bool isOffered = state == EnemyUIStates::Selected;
  selectionFrameAnimator->ResetTrigger(isOffered ? "Unselect" : "Select");
  selectionFrameAnimator->SetTrigger(isOffered ? "Select" : "Unselect");
  Panel().Order = state == EnemyUIStates::NotSelected ? std::nullopt : std::optional(TargetOrder);
}

void PlayerUIPowersController::OnClick() {
  if (currentState != EnemyUIStates::NotSelected)
    GameServices::GetService<SignalDispatcher>().Dispatch(
        StopPowerEnemySelectedSignal{PlayerId(), currentState == EnemyUIStates::Unavailable});
  KvApp::Audio().PlaySound("sfx_powers_player_use_bomb");
}

// ---- the widgets ----

static void AddCooldown(PlayerUIPowersController& slot, Widget& place) {
  Image& dial = AddImage(place, "Cooldown", "Powers/dial").Filling(-8);
  dial.GetObject().SetActive(false);
  slot.cooldown = dial.GetObject();
  slot.powerIcon = AddPowerImage(dial, "Resting").Filling(20);
  slot.powerIcon->SetGrayIntensity(0.7f);
  slot.powerCooldownClock = AddMaskedClock(dial, "Ring", "Powers/ring");
  slot.powerCooldownClock->clockMask->Style.tint = Theme::Gold;
}

static void AddStopEffect(PlayerUIPowersController& slot) {
  Box& soot = AddWidget<Box>(slot, "Stopped").Filling();
  soot.Style = {.top = Theme::Dim, .bottom = Theme::Dim, .radius = Theme::CardRadius, .borderColor = {}};
  soot.GetObject().SetActive(false);
  slot.stopped = soot.GetObject();
  Image& dial = AddImage(soot, "Dial", "Powers/dial").Sized(148, 148);
  AddImage(dial, "Sign", "Powers/no_bids").Filling(30);
  slot.stopPowerEffectClock = AddMaskedClock(dial, "Ring", "Powers/ring");
  slot.stopPowerEffectClock->clockMask->Style.tint = Theme::Brick.Top;
  slot.stopEffect =
      AddImage(slot, "Explosion", "Powers/explosion").Sized(380, 380).GetObject().Add<Animator>(ExplosionMotion);
}

static void AddSelectionFrame(PlayerUIPowersController& slot) {
  Box& frame = AddWidget<Box>(slot, "Target").Filling(-6);
  const Color clear{1, 1, 1, 0};
  frame.Style = {
      .top = clear, .bottom = clear, .radius = Theme::CardRadius + 6, .border = 8, .borderColor = Theme::Brick.Top};
  AddImage(frame, "Crosshair", "Powers/crosshair").At(Anchor::LowerLeft, {74, 74}).Sized(150, 150).Pivot =
      Anchor::Center;
  slot.selectionFrameAnimator = frame.GetObject().Add<Animator>(FrameMotion);
}

PlayerUIPowersController& AddPlayerPowers(Widget& panel, Widget& powerSlot) {
  Button& button = AddWidget<Button>(panel, "Powers").Filling();
  auto& slot = button.GetObject().Add<PlayerUIPowersController>();
  button.Clicked.Listen(slot, [&slot] { slot.OnClick(); });
  AddCooldown(slot, powerSlot);
  Image& sums = AddImage(button, "Sums", "Powers/sums").At(Anchor::LowerLeft, {24, 8}).Sized(120, 120);
  slot.calculatorEffect = sums.GetObject().Add<Animator>(CalculatorMotion);
  AddStopEffect(slot);
  AddSelectionFrame(slot);
  return slot;
}

}  // namespace Gavelon
