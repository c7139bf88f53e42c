#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/data/Random.h"
#include "game/pawnshop/shop/IPawnShopModel.h"

namespace KvKit {
class SignalDispatcher;
}

namespace Gavelon {

class OfflineInventoryModel;

// The pawn shop of the tutorial. It needs no server: what the player puts on sale finds a customer at once, and the
// wheel always stops on the same offer. Everything but the stock's list is done when a call returns.
//
// Nothing here is real: the player's own shop and balances stay as they are.
class OfflinePawnShopModel final : public IPawnShopModel, public Owner {
 public:
  OfflinePawnShopModel(SignalDispatcher& signals, OfflineInventoryModel& stock)
      : signalDispatcher(signals), inventoryModel(stock) {}
  ~OfflinePawnShopModel() override { CancelAll(); }

  Task<std::vector<SellTimerStatus>> GetCurrentSellTimers() override { co_return timers; }
  std::optional<SellTimerStatus> GetTimerById(const std::string& timerId) const override;

  Task<PawnShopResponse> GetPawnShop() override;
  Task<std::optional<PawnShopResponse>> HurryQueueTimer(Task<bool> ad) override;
  Task<std::optional<ClaimResult>> ClaimSellV2(std::string timerId) override { co_return ClaimResult(); }
  Task<std::optional<PawnShopStatus>> RefuseOffer(std::string timerId) override;  // throws at once

  Task<std::optional<SellTimerStatus>> RenewOfferV2(std::string timerId) override;
  bool CanAffordEnergyRoulette(const CurrencyAmounts&) const override { return true; }
  bool CanAffordHCRoulette(const CurrencyAmounts&) const override { return false; }
  int GetNegotiationOvertaxRouletteEnergy() const override { return 0; }
  int GetNegotiationOvertaxRouletteRollHc() const override { return 50; }
  std::vector<float> GetNegotiationOvertaxRouletteMultipliers() const override { return {1.1f, 1.2f, 1.3f, 1.4f}; }

  Task<> PawnItems(std::vector<ItemSellingStatus> stacks) override;
  Task<int> GetPlayerSlotAmount() override { co_return 6; }
  Task<int> GetUnlockedTemporarySlotsAmount() override { co_return 0; }
  int GetMaxTemporarySlotAmount() const override { return 0; }
  Task<int> GetSlotsRentedByAd() override { co_return 0; }
  bool AreTemporarySlotsActive() const override { return false; }

  Task<bool> HasFinishedTimers() override;
  Task<bool> CanSellItems() override;

  // ---- Older calls, which no screen uses ----

  void SellItem(std::string itemId, int slotIndex, ItemQualityState itemState);
  void PutItemsOnSale(std::vector<ItemSellingStatus> stacks);  // each waits for its customer
  void RequestVIPOffer(const std::string& timerId);
  void HurryTimers();
  void OnFinishTimer();
  void ClaimSell(const std::string& timerId);  // pays the list price
  std::vector<std::string> ClaimAllItems();

 private:
  static constexpr char FirstTimer[] = "timer_1";

  SellTimerStatus* Find(const std::string& timerId);
  SellTimerStatus MakeTimer(const ItemSellingStatus& stack, int offer, DateTime end);
  void PutOnSale(std::vector<ItemSellingStatus> stacks);
  PawnShopResponse Shop() const;
  std::vector<std::string> Claim(const std::function<bool(const SellTimerStatus&)>& isMeant, bool isForAll);

  SignalDispatcher& signalDispatcher;
  OfflineInventoryModel& inventoryModel;
  std::vector<SellTimerStatus> timers;
  int timerCounter = 0;
  bool isTimeUp = false;  // the player has hurried the queue
  Random random;
};

}  // namespace Gavelon
