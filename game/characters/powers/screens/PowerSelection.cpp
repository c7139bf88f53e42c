#include "game/characters/powers/screens/PowerSelection.h"

#include <utility>

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/powers/PowerModel.h"
#include "game/core/api/RequestFailure.h"

namespace Gavelon {

using enum PowerSelectorState;

static const AnimatorController PickerMotion{
    .States = {{.Name = "NotSelected",
                .Moves = {FadeTo(0).Of("Highlight"), FadeTo(0).Of("Tick"), FadeTo(0).Of("Plus"), FadeTo(1).Of("Uses"),
                          FadeTo(1).Of("Icon"), ScaleTo(1).Of("Icon")}},
               {.Name = "Selected",
                .Length = Theme::Smooth,
                .Moves = {FadeTo(1, Ease::OutQuad).Of("Highlight"), FadeFrom(1).Of("Tick"), ScaleFrom(0).Of("Tick"),
                          FadeFrom(0, 0).Of("Plus"), FadeTo(1).Of("Uses"), FadeTo(1).Of("Icon"),
                          ScaleFrom(0.7f, 1.1f).Of("Icon")}},
               {.Name = "BuyMore",
                .Moves = {FadeTo(0).Of("Highlight"), FadeTo(0).Of("Tick"), FadeTo(1).Of("Plus"), FadeTo(0).Of("Uses"),
                          FadeTo(0.55f).Of("Icon"), ScaleTo(1).Of("Icon")}}}};

void PowerSelection::Init(const PowerConfig& powerConfig, bool showPlayerPowersAmount) {
  powerId = powerConfig.id;
  showsPlayerAmount = showPlayerPowersAmount;
  // The configuration has either the name itself or the key of its translations.
  LocalizedOr(powerConfig.name, powerConfig.name).PutOn(*powerNameTxt);
  if (!showsPlayerAmount) powerAmountTxt->SetText(std::to_string(powerConfig.amount));
  powerImage->LoadPowerAsset(powerId);
  UpdateValues();
}

Task<> PowerSelection::UpdateValues() {
  try {
    ShowUses(co_await GameServices::GetService<PowerModel>().GetUserPowerAmount(powerId));
  } catch (const RequestFailureException&) {
    // The currency model has reported the failure.
  }
}

void PowerSelection::ShowUses(int uses) {
  if (showsPlayerAmount) powerAmountTxt->SetText(std::to_string(uses));
  const PowerSelectorState before = currentState;
  SetState(uses <= 0 ? BuyMore : before == BuyMore ? NotSelected : before);
  if (before == Selected && currentState == BuyMore) onDeselect(powerId);
}

void PowerSelection::OnClick() {
  if (currentState == BuyMore) return onNotEnoughPower(powerId);
  currentState == Selected ? Deselect() : Select();
}

void PowerSelection::Select() {
  KvApp::Audio().PlaySound(powerId == StopPowerId ? "sfx_lobby_power_select_bomb" : "sfx_lobby_power_select_calc");
  SetState(Selected);
  onSelect(powerId);
}

// The balances are read last: a slow response must not undo a selection that is made meanwhile.
void PowerSelection::Deselect() {
  if (currentState == Selected) SetState(NotSelected);
  onDeselect(powerId);
  UpdateValues();
}

void PowerSelection::SetState(PowerSelectorState state) {
  static constexpr const char* triggers[] = {"BuyMore", "Selected", "NotSelected"};
  powerAnimator->ResetTrigger(triggers[std::to_underlying(currentState)]);
  currentState = state;
  powerAnimator->SetTrigger(triggers[std::to_underlying(state)]);
}

PowerSelection& AddPowerSelection(WidgetParent parent, std::string name) {
  using namespace Theme;
  Button& tile = AddWidget<Button>(parent, std::move(name)).Sized(240, 240);
  tile.Face = Surface(Kraft, CardRadius, 4);
  tile.Depth = 10;
  AddWidget<Box>(tile, "Highlight").Filling().Style = Surface(Amber, CardRadius, 6);
  auto& picker = tile.GetObject().Add<PowerSelection>();
  tile.Clicked.Listen(picker, [&picker] { picker.OnClick(); });
  Widget& above = AddWidget<Widget>(tile, "AboveName").Filling(Tight);
  above.AnchorMin.y = 0.2f;
  picker.powerImage = AddPowerImage(above, "Icon").Filling();
  picker.powerNameTxt = AddText(tile, "Name", "", Small).Across(Anchor::Bottom, 48, Tight, 8);
  picker.powerNameTxt->Style.weight = FontWeight::Bold;
  picker.powerAmountTxt = AddBadge(tile, "Uses");
  AddImage(tile, "Plus", "Powers/buy_more").At(Anchor::UpperRight, {20, 20}).Sized(80, 80);
  AddImage(tile, "Tick", "Powers/selected").At(Anchor::UpperLeft, {-20, 20}).Sized(80, 80);
  picker.powerAnimator = tile.GetObject().Add<Animator>(PickerMotion);
  return picker;
}

}  // namespace Gavelon
