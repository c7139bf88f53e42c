#pragma once

#include <string>

#include "engine/core/Lock.h"
#include "engine/core/Owner.h"
#include "game/pawnshop/haul/HaulConfig.h"
#include "game/pawnshop/haul/IHaulSource.h"

namespace Gavelon {

class CurrencyModel;
class GameApiClient;

// The truck that brings home what the player has won. It carries as many stacks as it has slots; the rest is sold at
// once, for a share of its value. Until then the winnings stay on the truck, so a haul that fails is offered again.
//
//   if (co_await GameServices::GetService<HaulController>().ShouldOpenHaul())
//     System<Scenes>().LoadAdditive(SceneNameConstants::Haul, WithRecord(OnHaulOpenedSignal{}));
class HaulController final : public IHaulSource, public Owner {
 public:
  HaulController(GameApiClient& client, IInventoryModel& items, CurrencyModel& balances, const HaulRepository& records)
      : api(client), inventory(items), currencyModel(balances), repository(records) {}

  // Whether the truck waits with something. False while a sale runs or slots are being bought: a sale uses up all slots
  // that the player has bought.
  Task<bool> ShouldOpenHaul();

  Task<std::vector<ItemData>> FetchInventory() override;
  double SellModifier(bool isAd) const override;
  Task<std::optional<HaulSale>> MoveItemsAndSellExcess(std::vector<ItemData> kept, std::vector<ItemData> sold,
                                                       bool isAd) override;

  // Shows a rewarded video for the higher price. The player keeps that price until a sale has used it, also if the
  // screen closes or the sale fails.
  Task<bool> EarnBonus();
  bool CanEarnBonus() const;

  // Buys slots for this truckload only. Returns whether the truck has more than the player's screen shows. If an
  // earlier purchase has brought them without an answer, nothing is paid. While another purchase runs, it sends
  // nothing and returns false.
  Task<bool> BuyNewSlot(int shownSlots);
  Task<int> AvailableSlotAmount();
  // The same before a sale, which uses up the slots that were bought. Empty while nobody knows how a purchase has
  // ended.
  Task<std::optional<int>> SettledSlotAmount();
  Task<int> GetUpgradeSlotsPrice();

 private:
  bool HasBonus() const;

  GameApiClient& api;
  IInventoryModel& inventory;
  CurrencyModel& currencyModel;
  const HaulRepository& repository;
  Lock moving;
  Lock purchase;
  std::string bonusOf;  // the player who has watched the video
};

}  // namespace Gavelon
