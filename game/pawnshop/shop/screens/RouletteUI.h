#pragma once

#include <optional>
#include <vector>

#include "engine/motion/Animator.h"
#include "game/core/screens/BusyFlag.h"
#include "game/pawnshop/shop/PawnShopRecords.h"
#include "game/pawnshop/shop/screens/ProfitBadge.h"

namespace Gavelon {

// The wheel on which the player haggles. The server draws the new offer, and the wheel stops on the sector that shows
// it. Open the scene WithRecord(RouletteOpenRequestSignal{stack}).
//
// The first spin costs energy, each further one gems. Once the wheel has been spun, the back key accepts its offer. The
// player can leave a spin that takes long: the tablet then waits for the new offer.
class RouletteUI final : public Component {
 public:
  struct Sector {
    Ref<Label> value;
    Ref<ProfitBadge> profit;
  };

  Ref<Object> selfRectTransform;  // the part that turns
  std::vector<Sector> sectors;
  Ref<Button> spinButton;    // for energy
  Ref<Button> spinHcButton;  // for gems
  Ref<Button> acceptButton;
  Ref<Label> offerTxt;
  Ref<Button> closeButton;
  Ref<Animator> popUpAnimator;
  Ref<Animator> energyAnimator;
  Ref<Animator> pointerAnimator;
  Ref<BusyFlag> busy;  // set while the wheel spins or closes

  void Started() override;
  void Destroyed() override;

 private:
  bool HasSpun() const { return pawnItem.NextOfferCount > 0; }
  void ShowSector(int index, int value);
  void ShowOffer();
  Task<> UpdateButton();
  void LogVirtualOfferAnalytics() const;
  Task<> DoRenewOffer();
  Task<> Spin(int stopIndex);
  void ReplaceSector(int index);  // with the server's offer, which no sector has
  void Accept();
  void OnBackKey();
  Task<> DoClose();

  SellTimerStatus pawnItem;
  Task<std::optional<SellTimerStatus>> renewal;  // the last spin's
  std::vector<int> rouletteValues;
  int lastIndexStopped = -1;
};

void BuildRoulette(Object& root);

}  // namespace Gavelon
