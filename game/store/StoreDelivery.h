#pragma once

#include <functional>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <utility>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/store/PendingDeliveries.h"
#include "game/store/StoreSignals.h"

namespace Gavelon {

class GameApiClient;
class RequestFailureException;

// The app store's name in requests: "google", "apple" or "unknown".
std::string StoreType();

// The second half of every purchase: asks the server for an offer's goods, and updates the caches that they touch. Its
// tasks log a failure and return it as their result.
class StoreDelivery : public Owner {
 public:
  StoreDelivery(GameApiClient& client, PendingDeliveries& pendingDeliveries);
  ~StoreDelivery() { CancelAll(); }

  // For an offer that the server charges for, or whose video has been watched. A second call during the first one is
  // the same purchase, and shares its result, unless another video has paid for it.
  Task<PurchaseCompleteResult> Deliver(std::string productId);
  // For real money. A success removes the row. A second call for a receipt shares the first one's result, unless that
  // was a failure. Only the callers get the result: LateResult isn't raised.
  Task<PurchaseCompleteResult> Deliver(PendingDelivery paid);

  // Sends all that the signed-in player has paid for and not received. A payment that arrives while nobody is waiting
  // for it is sent without this call.
  Task<> SendPending();

  // What the signed-in player has paid for this offer and not received, also when the app store still has the payment.
  std::optional<PendingDelivery> FindUndelivered(const std::string& productId);

  // Whether the payment is for the pawn shop's direct sale, which has its own request: SellDirectly sends it, and
  // removes the row.
  static bool IsDirectSale(const PendingDelivery& paid);
  std::function<Task<PurchaseCompleteResult>(const PendingDelivery& paid)> SellDirectly;

  Event<const std::string&> Bought;   // with the product's id: this counts for its daily limit
  Event<const std::string&> Refused;  // with the product's id: the player has reached that limit
  // The result of a delivery that no caller awaits. SendPending reports only its successes.
  Event<const StorePurchaseResultSignal&> LateResult;

 private:
  enum class Reports { Successes, All };

  Task<> SendLate(std::vector<PendingDelivery> rows, Reports reports);
  bool MaySend(const PendingDelivery& row) const;
  Task<PurchaseCompleteResult> Send(const PendingDelivery& paid);
  bool IsUnderWay(const std::string& receipt) const;
  bool IsDelivered(const std::string& receipt) const;
  Task<PurchaseCompleteResult> Request(PendingDelivery order);
  PurchaseCompleteResult OnFailure(const std::string& productId, const RequestFailureException& failure);

  GameApiClient& api;
  PendingDeliveries& pending;
  std::map<std::string, Task<PurchaseCompleteResult>> attempts;  // the last one of this run, by receipt or order
  std::multiset<std::string> awaited;                            // receipts whose result a caller of Deliver gets
};

}  // namespace Gavelon
