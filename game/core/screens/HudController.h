#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "game/core/screens/AnimatedUICounter.h"

namespace Gavelon {

// The top bar of a screen. It shows the balances when it starts, and then counts to the values of the signals in
// CurrencySignals.h. So the code that changes a balance decides when the player sees the change.
//
//   AddHud(root);                                    // coins and gems
//   AddHud(root, pawnShopConfig.energyMaxAmount);    // and energy
//
//   co_await currencyModel.DispatchBalances();       // after a purchase: all top bars count to the new balances
//
// The bar also reads the balances again when they have become stale, because the response of a purchase may be lost.
class HudController final : public Component {
 public:
  // Each is optional.
  Ref<AnimatedUICounter> currencyTxt;
  Ref<AnimatedUICounter> hardCurrencyTxt;
  Ref<AnimatedUICounter> trophiesTxt;
  Ref<AnimatedUICounter> energyTxt;
  Ref<Label> energyCapTxt;
  Ref<Label> playerName;

  int energyMaxAmount = 0;
  std::function<int()> getNewTrophies;  // optional: the last trophies of the total, which the counter counts up

  void Started() override;

  void SetupHud();  // reads everything again, and shows it without counting
  void SetSoftCurrency(int amount) { CountTo(currencyTxt, amount); }
  void SetHardCurrency(int amount) { CountTo(hardCurrencyTxt, amount); }
  void SetEnergyCurrency(int amount) { CountTo(energyTxt, amount); }
  void SetTrophiesEarned(int total) { CountTo(trophiesTxt, total); }
  void UpdatePlayerName(std::string_view name);

 private:
  static void CountTo(const Ref<AnimatedUICounter>& counter, int amount);
  Task<> SetSoftCurrencyAsync();
  Task<> UpdatePlayerNameAsync();
  void ShowTrophies(int total);
};

// A top bar with coins and gems, and with energy if its cap is given.
HudController& AddHud(WidgetParent parent, std::optional<int> energyMaxAmount = {});

}  // namespace Gavelon
