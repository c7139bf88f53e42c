#pragma once

#include <string>
#include <vector>

#include "engine/core/Lock.h"
#include "engine/core/Owner.h"
#include "game/core/api/GameApiClient.h"
#include "game/pawnshop/shop/IPawnShopModel.h"
#include "game/pawnshop/shop/SellTimers.h"

namespace KvKit {
class SignalDispatcher;
}

namespace Gavelon {

class CurrencyModel;
class IInventoryModel;

// The player's pawn shop on the server. Screens know it as IPawnShopModel.
//
// - The server decides timers, customers and offers. SellTimers has the list of what is on sale.
// - Requests that change the shop don't overlap, and the next one starts a second after a sale, a refusal or new stock.
class PawnShopModel final : public IPawnShopModel, public Owner {
 public:
  PawnShopModel(GameApiClient& client, CurrencyModel& balances, IInventoryModel& items, SQLDatabase& clientDatabase,
                SignalDispatcher& signals);
  ~PawnShopModel() override { CancelAll(); }

  // Loads what is on sale, and gives each stack a shelf. Throws when the request fails.
  Task<> Init();
  bool IsLoaded() const { return timers.IsFresh(); }
  bool IsSelling() const { return claims.IsTaken(); }  // its trophies come with the response
  // Whether the shop may open again by itself after a failed request has closed it. The second time within a minute it
  // may not, or the game would be loaded over and over while its service is down.
  bool MayReopen() const;
  void NoteReopening();

  Task<std::vector<SellTimerStatus>> GetCurrentSellTimers() override;
  std::optional<SellTimerStatus> GetTimerById(const std::string& timerId) const override;

  Task<PawnShopResponse> GetPawnShop() override;
  Task<std::optional<PawnShopResponse>> HurryQueueTimer(Task<bool> ad) override;
  Task<std::optional<ClaimResult>> ClaimSellV2(std::string timerId) override;
  Task<std::optional<PawnShopStatus>> RefuseOffer(std::string timerId) override;

  Task<std::optional<SellTimerStatus>> RenewOfferV2(std::string timerId) override;
  bool CanAffordEnergyRoulette(const CurrencyAmounts& balances) const override;
  bool CanAffordHCRoulette(const CurrencyAmounts& balances) const override;
  int GetNegotiationOvertaxRouletteEnergy() const override;
  int GetNegotiationOvertaxRouletteRollHc() const override;
  std::vector<float> GetNegotiationOvertaxRouletteMultipliers() const override;

  Task<> PawnItems(std::vector<ItemSellingStatus> stacks) override;
  std::vector<ItemSellingStatus> GetItemsBeingPlaced() const override { return beingPlaced; }
  Task<int> GetPlayerSlotAmount() override;
  Task<int> GetUnlockedTemporarySlotsAmount() override;
  int GetMaxTemporarySlotAmount() const override;
  Task<int> GetSlotsRentedByAd() override;
  bool AreTemporarySlotsActive() const override;

  Task<bool> HasFinishedTimers() override;
  Task<bool> CanSellItems() override;

  void LogTemporarySlotVirtualOfferAnalytics() override;
  void LogHurryVirtualOfferAnalytics() override;
  void LogHurryVirtualTransactionAnalytics() override;

  // Shows a rewarded video, and rents shelves for it. Returns whether the player has got them.
  Task<bool> ShowRentSlotsAd();
  Task<bool> RentTemporarySlots();

  // ---- Older calls, which no screen uses ----

  Task<> PawnItem(ItemSellingStatus stack) { return PawnItems({std::move(stack)}); }
  Task<> ClaimSell(std::string timerId);
  Task<std::vector<std::string>> ClaimAllItems();
  Task<> HurryTimers();
  Task<std::optional<SellTimerStatus>> RenewOffer(std::string timerId, bool isBestOffer);
  bool CanAffordVIPOffer(const std::string& timerId, const CurrencyAmounts& balances) const;
  void LogVIPOfferVirtualOfferAnalytics(int price, int endsIn);

 private:
  void ReportFailure(const RequestFailureException& failure);
  Task<std::vector<SellTimerStatus>> LoadTimers();
  Task<std::optional<JsonDocument>> TryCall(GameCall<> call, std::string body, std::string timerId = {});
  Task<PawnShopResponse> LoadShop(GameCall<> call, std::string body);
  Task<std::vector<ItemSellingStatus>> PlaceOnSale(std::vector<ItemSellingStatus> stacks);
  Task<std::optional<SellTimerStatus>> Renew(GameCall<> call, std::string body, std::string timerId, bool isBestOffer);
  Task<bool> HasTurnedSince(SellTimerStatus before);  // reads the timers afresh
  Task<> CoolDown(Subscription claimLock);
  void ReloadBalances(const char* source);

  GameApiClient& api;
  CurrencyModel& currencyModel;
  IInventoryModel& inventory;
  SignalDispatcher& dispatcher;
  SellTimers timers;
  std::vector<ItemSellingStatus> beingPlaced;
  Lock claims;
  double reopenedAt = -1e9;  // Clock::RealTime
};

}  // namespace Gavelon
