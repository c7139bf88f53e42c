#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/progression/gacha/GachaRecords.h"

namespace Gavelon {

// The reveal of a chest begins.
struct GachaOpenBoxSignal {
  std::vector<GachaRewardResponse> gachaRewards;
  SerializedCurrencies currencies;
  GachaChestConfig Config;
};

// The reveal has ended, in whatever way.
struct OnCloseGachaOpenBoxView {};

// The record of "PopupGachaInfo". Without a timer, the popup only describes the chest.
struct GachaTimerInfoSignal {
  GachaChestConfig Config;
  std::optional<GachaTimer> Timer;
};

}  // namespace Gavelon
