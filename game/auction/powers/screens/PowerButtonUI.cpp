#include "game/auction/powers/screens/PowerButtonUI.h"

#include <utility>

#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/match/PowerUseSignals.h"
#include "game/auction/match/screens/Match.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/characters/powers/PowerConfig.h"

namespace Gavelon {

namespace {

constexpr float Diameter = 180;
constexpr double ResponseTime = 3;  // seconds in which the room reports a use

const AnimatorController PowerButtonMotion{
    .States = {{.Name = "Normal", .Length = 0.4, .Moves = {ScaleFrom(0.6f), Flash(Theme::Cream)}},
               {.Name = "Pressed", .Length = Theme::Quick, .Moves = {ScaleTo(0.85f)}},
               {.Name = "Disabled", .Length = Theme::Quick, .Moves = {ScaleTo(0.92f)}}}};

PlayerData LocalPlayer() { return Room().GetLocalPlayerData(); }

// It has no uses if the player has no power.
PowerState FirstPower() {
  const PlayerData player = LocalPlayer();
  return player.Powers.empty() ? PowerState{} : player.Powers[0];
}

}  // namespace

void PowerButtonUI::Created() {
  const PlayerData player = LocalPlayer();
  powerButton->GetObject().SetActive(!player.Powers.empty());
  if (player.Powers.empty()) return;
  firstPowerImage->LoadPowerAsset(player.Powers[0].id);
  if (player.Powers.size() > 1) secondPowerImage->LoadPowerAsset(player.Powers[1].id);
  ShowUses();
  lastUse = player.Powers[0].expiration;
  if (player.Powers[0].amount <= 0) buttonAnimator->SetTrigger("Disabled");

  powerButton->Clicked.Listen(*this, [this] { OnButtonClick(); });
  auto& signals = GameServices::GetService<SignalDispatcher>();
  signals.AddListener<PlayerPowersChangedSignal>(*this, [this, id = player.PlayerId](const auto& signal) {
    if (signal.playerId == id) OnPowersChanged();
  });
  signals.AddListener<CooldownFinishedSignal>(*this, [this, id = player.PlayerId](const auto& signal) {
    if (signal.PlayerId == id && FirstPower().amount > 0) ResetButton();
  });
  signals.AddListener<StopPowerEnemySelectionEndSignal>(*this, [this] { untilUsed.Add(ReturnUnlessUsed()); });
  signals.AddListener<PowerCancelSignal>(*this, [this] {
    untilUsed.StopAll();
    ResetButton();
  });
}

// The HUD can switch the button off as well.
void PowerButtonUI::LateUpdate() { firstPowerImage->SetGrayIntensity(powerButton->IsInteractable() ? 0 : 1); }

void PowerButtonUI::OnButtonClick() {
  buttonAnimator->ResetTrigger("Normal");
  buttonAnimator->SetTrigger("Pressed");
  powerButton->Interactable = false;
  GameServices::GetService<SignalDispatcher>().Dispatch<PowerButtonClickedSignal>();
  const bool needsTarget = FirstPower().id == StopPowerId;
  if (!needsTarget) untilUsed.Add(ReturnUnlessUsed());
  KvApp::Audio().PlaySound(needsTarget ? "sfx_powers_player_activate_bomb" : "sfx_powers_player_use_calc");
}

Task<> PowerButtonUI::ReturnUnlessUsed() {
  co_await Seconds(ResponseTime);
  ResetButton();
}

void PowerButtonUI::OnPowersChanged() {
  ShowUses();
  const std::int64_t use = FirstPower().expiration;
  if (std::exchange(lastUse, use) == use) return;
  untilUsed.StopAll();
  powerButton->Interactable = false;  // the room may report the use after the button has returned
  buttonAnimator->SetTrigger("Disabled");
}

void PowerButtonUI::ShowUses() {
  const int uses = FirstPower().amount;
  currentPowerAmountText->SetText(std::to_string(uses));
  if (uses <= 0) powerButton->Interactable = false;
}

void PowerButtonUI::ResetButton() {
  KvApp::Audio().PlaySound("sfx_powers_available_for_use");
  powerButton->Interactable = true;
  buttonAnimator->ResetTrigger("Disabled");
  buttonAnimator->SetTrigger("Normal");
}

Widget& AddPowerButton(WidgetParent parent) {
  Widget& holder = AddWidget<Widget>(parent, "Power").Sized(Diameter, Diameter + Theme::ButtonDepth);
  Button& button = AddWidget<Button>(holder, "PowerButton").Filling();
  button.Face = Theme::Surface(Theme::Amber, Diameter / 2, 6);
  button.Depth = Theme::ButtonDepth;
  auto& power = holder.GetObject().Add<PowerButtonUI>();
  power.powerButton = button;
  power.buttonAnimator = button.GetObject().Add<Animator>(PowerButtonMotion);
  power.firstPowerImage = AddPowerImage(button, "FirstPower").Filling(24);
  power.secondPowerImage = AddPowerImage(button, "SecondPower").At(Anchor::LowerRight, {8, -12}).Sized(72, 72);
  power.currentPowerAmountText = AddBadge(button, "Uses");
  // Moved inwards, or it would peek out from behind the countdown of the inspection.
  power.currentPowerAmountText->GetObject().Parent()->Position = {-4, -4, 0};
  return holder;
}

}  // namespace Gavelon
