#pragma once

#include <string>

#include "engine/ui/Widgets.h"
#include "game/core/config/RewardConfig.h"

// The cards of the level-up popup. Each function adds a card to a row, or nothing if the popup has no card for that.
namespace Gavelon {

inline constexpr float UnlockCardHeight = 336;
inline constexpr float RewardCardHeight = 250;

// For a feature (see UnlockId) or the id of a city: "New power", "Calculator".
void AddPrizeUnlocked(Stack& row, const std::string& unlock);

// For coins, gems, chests, powers and character tokens.
void AddPrizeReward(Stack& row, const RewardConfig& reward);

}  // namespace Gavelon
