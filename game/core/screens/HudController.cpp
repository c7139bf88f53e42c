#include "game/core/screens/HudController.h"

#include "engine/data/Format.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/core/profile/ProfileSignals.h"
#include "game/core/screens/PlayerName.h"

namespace Gavelon {

void HudController::Started() {
  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  dispatcher.AddListener<OnUpdateSoftCurrency>(*this, [this](const auto& now) { SetSoftCurrency(now.currency); });
  dispatcher.AddListener<OnUpdateHardCurrency>(*this, [this](const auto& now) { SetHardCurrency(now.currency); });
  dispatcher.AddListener<OnUpdateEnergyCurrency>(*this, [this](const auto& now) { SetEnergyCurrency(now.currency); });
  dispatcher.AddListener<OnUpdatePlayerNameSignal>(*this,
                                                   [this](const auto& now) { UpdatePlayerName(now.PlayerName); });
  dispatcher.AddListener<OnCurrencyModelDaoSignal>(*this, [this] { SetupHud(); });
  auto& balances = GameServices::GetService<CurrencyModel>();
  balances.OnInvalidateCache.Listen(*this, [&balances] { balances.DispatchBalances(); });
  SetupHud();
}

void HudController::SetupHud() {
  KvDebug::Log("[HUD] update hud async");
  SetSoftCurrencyAsync();
  if (playerName) UpdatePlayerNameAsync();
}

Task<> HudController::SetSoftCurrencyAsync() {
  if (energyCapTxt) energyCapTxt->SetText(Format(" / {0}", energyMaxAmount));
  const auto balances = co_await GameServices::GetService<CurrencyModel>().GetForTopBar();
  if (!balances) co_return;
  if (currencyTxt) currencyTxt->SetValue(balances->SoftCurrency);
  if (hardCurrencyTxt) hardCurrencyTxt->SetValue(balances->HardCurrency);
  if (energyTxt) energyTxt->SetValue(balances->Energy);
  if (trophiesTxt) ShowTrophies(balances->Trophies);
}

void HudController::ShowTrophies(int total) {
  const int newTrophies = getNewTrophies ? getNewTrophies() : 0;
  trophiesTxt->SetValue(total - newTrophies);
  if (newTrophies != 0) SetTrophiesEarned(total);
}

Task<> HudController::UpdatePlayerNameAsync() {
  UpdatePlayerName(co_await GameServices::GetService<PlayerProfile>().GetPlayerName());
}

void HudController::UpdatePlayerName(std::string_view name) {
  if (!playerName) return;
  FitPlayerName(*playerName);
  playerName->SetText(name);
}

void HudController::CountTo(const Ref<AnimatedUICounter>& counter, int amount) {
  if (counter) counter->UpdateValue(amount);
}

static AnimatedUICounter& AddCounter(Stack& bar, std::string name, std::string_view pictureKey) {
  Label& amount = AddBalance(bar, std::move(name), pictureKey);
  auto& counter = amount.GetObject().Add<AnimatedUICounter>();
  counter.text = amount;
  return counter;
}

// The cap takes the right part of the amount's place.
static Label& AddCap(Label& amount) {
  constexpr float width = 104;
  amount.Size.x -= width;
  amount.GetObject().Position.x -= width / 2;
  amount.Style.horizontal = Align::End;
  Label& cap = AddText(*amount.GetObject().Parent(), "Cap", "", Theme::Small, Theme::Kraft.Edge);
  cap.At(Anchor::Right, {-20, -2}).Sized(width, 60).Style.horizontal = Align::Start;
  cap.Style.wraps = false;
  return cap;
}

HudController& AddHud(WidgetParent parent, std::optional<int> energyMaxAmount) {
  Stack& bar = AddTopBar(parent);
  auto& hud = bar.GetObject().Add<HudController>();
  hud.currencyTxt = AddCounter(bar, "SoftCurrency", "softcurrency");
  hud.hardCurrencyTxt = AddCounter(bar, "HardCurrency", "hardcurrency");
  if (energyMaxAmount) {
    hud.energyTxt = AddCounter(bar, "Energy", "energy");
    hud.energyCapTxt = AddCap(*hud.energyTxt->text);
    hud.energyMaxAmount = *energyMaxAmount;
  }
  return hud;
}

}  // namespace Gavelon
