#pragma once

#include "engine/motion/Timeline.h"
#include "game/pawnshop/haul/IHaulSource.h"

namespace Gavelon {

// The tutorial's part in the haul's screen.
//
// - The first haul brings what the player has won in the tutorial's auction, and a script leads to its sale. The source
//   of that haul is this component; it sends nothing, and pays in the tutorial's balances.
// - The first haul with a truck begins with two lines about it.
class HaulOnboardingController final : public Component, public IHaulSource {
 public:
  // After the auction and the reward of the level. The sale leaves the player with the coins of a new account.
  static constexpr int haulBeginSc = 1400;

  Ref<Timeline> onboardingTimeline;  // about the truck
  Ref<Timeline> fastSellTimeline;

  void RunFastSellOnboarding();
  void RunHaulTruckOnboarding();  // once on each device

  Task<std::vector<ItemData>> FetchInventory() override;
  double SellModifier(bool isAd) const override { return isAd ? 1.2 : 1; }
  Task<std::optional<HaulSale>> MoveItemsAndSellExcess(std::vector<ItemData> kept, std::vector<ItemData> sold,
                                                       bool isAd) override;
};

HaulOnboardingController& AddHaulTutorial(Object& haul);

}  // namespace Gavelon
