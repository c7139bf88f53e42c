#pragma once

#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/BusyFlag.h"
#include "game/core/screens/PriceButton.h"
#include "game/progression/gacha/GachaRecords.h"

namespace Gavelon {

// A popup that describes a chest, and opens it for gems. Its answer is then a GachaOpenResponse, to be revealed. A
// player with too few gems is offered a pack, and the chest opens once the gems suffice.
class ChestPopup : public BasicPopup {
 public:
  Ref<BusyFlag> busy;  // sends one request at a time
  Ref<PriceButton> openButton;

 protected:
  virtual Task<int> GetPrice() = 0;
  virtual Task<std::optional<GachaOpenResponse>> OpenChest() = 0;
  virtual Task<bool> CanOpenChest() = 0;  // whether the popup still has a purpose after a failed opening

  Task<> PayToOpen();
  // Reports the offer to the analytics. It ends after this many seconds; 0: it doesn't end.
  static void LogOffer(const char* location, const char* id, int price, int endsIn = 0);
};

// The popup's panel with the chest over its upper edge, what it guarantees, and what it can hold.
Stack& AddChestPanel(ChestPopup& popup, const GachaChestConfig& chest);
// A button that says "Open now" and has a price.
PriceButton& AddOpenNowButton(Stack& panel);

}  // namespace Gavelon
