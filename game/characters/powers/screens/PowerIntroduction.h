#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Introduces the powers among these unlocks with a short staged auction, one after the other. Each is shown until the
// player has closed it once.
Task<> ShowPowerIntroductions(std::vector<std::string> unlocks);
bool HasPowerIntroduction(const std::vector<std::string>& unlocks);

// The scenes "FTUE_Power_BidBoom" and "FTUE_Power_Calculator".
void BuildBidBoomIntroduction(Object& root);
void BuildCalculatorIntroduction(Object& root);

}  // namespace Gavelon
