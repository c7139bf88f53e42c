#pragma once

#include <deque>
#include <expected>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/store/PendingDeliveries.h"
#include "game/store/StoreDao.h"
#include "game/store/StoreDelivery.h"
#include "game/store/StoreItemConfig.h"
#include "game/store/StoreSignals.h"

namespace KvKit {
class SignalDispatcher;
}

namespace Gavelon {

class CurrencyModel;

// A payment whose goods the caller asks the server for.
struct RawPurchase {
  PurchaseCompleteResult Result = PurchaseCompleteResult::Error;
  std::string Receipt;  // after a success; never log it
};

// Lists the store's offers and buys them: with coins or gems, with a video, or with real money.
//
//   for (const StoreItemConfig& offer : co_await store.GetStoreItemConfigs()) AddTile(offer, store.CanBuy(offer.Id));
//   if (co_await store.Buy("gems1") == PurchaseCompleteResult::Success) Celebrate();
//
// - A purchase is a task of this service, so it goes on when its screen closes. It reports a result and never throws.
// - Real money is never lost, whatever the result says: docs/purchases.md explains how.
class StoreController : public Owner {
 public:
  StoreController(GameApiClient& client, CurrencyModel& balances, const StoreRepository& records, SQLDatabase& database,
                  SignalDispatcher& dispatcher);
  ~StoreController() { CancelAll(); }

  // The offers that are on sale now and useful to the player, with the app store's prices; see StoreRules.h.
  Task<std::vector<StoreItemConfig>> GetStoreItemConfigs();
  // The smallest pack of this type that gives more than the wanted reward, with its price. It needn't be on sale.
  std::optional<StoreItemConfig> GetBestStoreItemPack(const RewardConfig& targetReward,
                                                      std::string_view targetStoreType) const;
  // Clears an offer's new mark from the next listing on. Pass the end date of the listed copy.
  void RegisterProductOfferView(const std::string& productId, DateTime endDate);
  // Whether the offer exists and is within its daily limit. Buy doesn't check the limit.
  bool CanBuy(const std::string& productId) const;

  // Takes the payment and has the server deliver, behind the please-wait popup. If the player has already paid real
  // money for this offer and not received it, that is the payment. After a success the balances are up to date. The
  // result is also dispatched as a StorePurchaseResultSignal.
  //
  // Pass the screen that shows the result. If it has gone by then, such as when the router has opened, a success
  // becomes a late result. A failure doesn't: a payment that it concerns is sent again, and its success is shown then.
  Task<PurchaseCompleteResult> Buy(std::string productId, Ref<Owner> screen = nullptr);

  // The oldest result that no screen has shown, once; see StorePurchaseResultSignal::IsLate.
  std::optional<StorePurchaseResultSignal> TakeLateResult();

  // Only takes real money: no popup, no request, no signal. A success leaves a pending delivery.
  Task<RawPurchase> BuyRawIpa(std::string productId);
  PendingDeliveries& Pending() { return pending; }

  // Sends what the signed-in player has paid for and not received. A failure is only logged.
  Task<> SendPendingDeliveries() { return delivery.SendPending(); }
  // The sender of all payments: the direct sale gives it its own request, and calls it after BuyRawIpa.
  StoreDelivery& Delivery() { return delivery; }

 private:
  const StoreItemConfig* FindOffer(const std::string& productId) const;
  Subscription ShowPleaseWait(const std::string& productId);
  void Report(const StorePurchaseResultSignal& signal);

  Task<PurchaseCompleteResult> PurchaseItem(std::string productId);
  Task<PurchaseCompleteResult> PurchaseWithMoney(std::string productId);
  Task<PurchaseCompleteResult> PurchaseWithVideo(std::string productId);
  Task<PurchaseCompleteResult> PurchaseWithBalance(StoreItemConfig offer);
  Task<std::expected<PendingDelivery, PurchaseCompleteResult>> TakeMoney(std::string productId, PaymentKind kind,
                                                                         PurchaseCompleteResult ifAppStoreIsBusy);

  CurrencyModel& currencyModel;
  const StoreRepository& storeRepository;
  SignalDispatcher& signalDispatcher;
  StoreDao storeDao;
  PendingDeliveries pending;
  StoreDelivery delivery;

  std::deque<StorePurchaseResultSignal> lateResults;
  bool adAvailable = false;  // some ad has loaded in this run
  bool isBuyingWithMoney = false;
  std::multiset<std::string> runningPurchases;  // their products
};

}  // namespace Gavelon
