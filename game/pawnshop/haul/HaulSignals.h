#pragma once

#include <string>

#include "game/Gavelon.h"

// The parameters and the result of "HaulWorld". All of them are on the SignalBoard.

namespace Gavelon {

// The record of the scene. Without it, the haul acts as if the lobby had opened it.
struct OnHaulOpenedSignal {
  static constexpr char Lobby[] = "Lobby";
  static constexpr char Results[] = "Results";

  std::string source = Lobby;  // the haul returns to the lobby, or leads there through the router
  bool isOnboarding = false;   // the tutorial's first haul
};

struct OnHaulClosedSignal {
  bool hasMovedItems = false;  // the player has kept something, and the lobby plays its delivery
};

// The tutorial's player has tapped the sale with the bonus.
struct OnHaulOnboardingCollectSignal {};

}  // namespace Gavelon
