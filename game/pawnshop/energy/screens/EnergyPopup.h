#pragma once

#include <string>

#include "engine/core/Scenes.h"
#include "game/core/screens/HudController.h"

namespace Gavelon {

// "PopupBuyMoreEnergy" is about to unload.
struct EnergyPurchasePopupCloseSignal {
  std::string energyId;    // the first pack of the configuration
  bool confirmed = false;  // a pack was bought, and the balances have it
};

void RegisterEnergyScenes(Scenes& scenes);

// Makes the energy of a top bar the button that opens the popup.
void AddBuyEnergyButton(HudController& hud);

}  // namespace Gavelon
