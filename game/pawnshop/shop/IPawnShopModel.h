#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/pawnshop/shop/PawnShopRecords.h"

namespace Gavelon {

// What is on sale in the pawn shop, and what happens to it: on the server, or in the tutorial.
//
// - Screens ask IPawnShopController for it. The registered service is always the server's.
// - A call may finish before it returns, as in the tutorial, which needs no server.
// - A request that fails for good raises OnRequestFailure, which leads the player to the router. The operation then
//   gives nothing; GetPawnShop and HurryQueueTimer throw the RequestFailureException.
class IPawnShopModel {
 public:
  virtual ~IPawnShopModel() = default;

  virtual Task<std::vector<SellTimerStatus>> GetCurrentSellTimers() = 0;
  virtual std::optional<SellTimerStatus> GetTimerById(const std::string& timerId) const = 0;

  // The counter
  virtual Task<PawnShopResponse> GetPawnShop() = 0;
  // Brings the next customer sooner once this ad has earned its reward. Empty when it hasn't.
  virtual Task<std::optional<PawnShopResponse>> HurryQueueTimer(Task<bool> ad) = 0;
  virtual Task<std::optional<ClaimResult>> ClaimSellV2(std::string timerId) = 0;
  virtual Task<std::optional<PawnShopStatus>> RefuseOffer(std::string timerId) = 0;

  // The wheel
  virtual Task<std::optional<SellTimerStatus>> RenewOfferV2(std::string timerId) = 0;
  virtual bool CanAffordEnergyRoulette(const CurrencyAmounts& balances) const = 0;
  virtual bool CanAffordHCRoulette(const CurrencyAmounts& balances) const = 0;
  virtual int GetNegotiationOvertaxRouletteEnergy() const = 0;
  virtual int GetNegotiationOvertaxRouletteRollHc() const = 0;
  virtual std::vector<float> GetNegotiationOvertaxRouletteMultipliers() const = 0;

  // The shelves
  virtual Task<> PawnItems(std::vector<ItemSellingStatus> stacks) = 0;
  Event<const std::vector<ItemSellingStatus>&> OnItemsSuccessfullySold;  // they are on sale now
  // Those whose request hasn't been answered yet. They lie on their shelves already, and are no longer in stock.
  virtual std::vector<ItemSellingStatus> GetItemsBeingPlaced() const { return {}; }
  virtual Task<int> GetPlayerSlotAmount() = 0;
  virtual Task<int> GetUnlockedTemporarySlotsAmount() = 0;
  virtual int GetMaxTemporarySlotAmount() const = 0;
  virtual Task<int> GetSlotsRentedByAd() = 0;  // by the next one; 0 when the player has them all
  virtual bool AreTemporarySlotsActive() const = 0;

  // For the lobby's badge
  virtual Task<bool> HasFinishedTimers() = 0;
  virtual Task<bool> CanSellItems() = 0;

  // Analytics of the offers that the screens show
  virtual void LogTemporarySlotVirtualOfferAnalytics() {}
  virtual void LogHurryVirtualOfferAnalytics() {}
  virtual void LogHurryVirtualTransactionAnalytics() {}

  Event<const RequestFailureException&> OnRequestFailure;
};

}  // namespace Gavelon
