#pragma once

#include <string>

#include "game/Gavelon.h"

// The use of powers in a match.

namespace Gavelon {

struct PowerButtonClickedSignal {};

// The player chooses the target of "stop" between these two.
struct StopPowerEnemySelectionBeginSignal {};
struct StopPowerEnemySelectionEndSignal {};

// The player has tapped a rival during the choice.
struct StopPowerEnemySelectedSignal {
  std::string enemyId;
  bool isAffectedByPower = false;  // such a rival can't be chosen
};

// The player has tapped beside the rivals. PowerCancelSignal follows when the choice has ended.
struct PowerCancelTouchAreaClickedSignal {};
struct PowerCancelSignal {};

// Not sent for a cooldown that ends with its lot.
struct CooldownFinishedSignal {
  std::string PlayerId;
};

// The local player's calculator starts to sweep the lot.
struct CalculatorScanSignal {};

}  // namespace Gavelon
