#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/pawnshop/shop/PawnShopRecords.h"
#include "game/pawnshop/stock/Stacks.h"
#include "game/store/PendingDeliveries.h"
#include "game/store/StoreSignals.h"

namespace KvKit {
class SignalDispatcher;
class SQLDatabase;
}  // namespace KvKit

namespace Gavelon {

class CurrencyModel;
class GameApiClient;
class RequestFailureException;
class StoreController;

// The server has sold a batch, whether or not a screen is waiting for it.
struct SellItemsIapFinishedSignal {
  RankProgression rankProgression;
  int softCurrency = 0;  // the coins that it has brought
};

// A row of the client database: what a player has last agreed to sell directly.
struct AgreedDirectSale {
  std::string GameUserId;
  std::string Items;  // a list of ItemMove

  static constexpr std::string_view PrimaryKey = "GameUserId";
};
BOOST_DESCRIBE_STRUCT(AgreedDirectSale, (), (GameUserId, Items))

// The direct sale: the player pays in the app store, and the server then sells a batch of items above their list price.
//
//   const DirectSaleBatch batch = ChooseDirectSaleBatch(stock, items, config);
//   if (co_await directSale.Buy(batch.Items) == PurchaseCompleteResult::Success) Close();
//
// The batch is stored before the payment, and the payment stays pending until the server has sold a batch for it or has
// refused its receipt. So every payment sells once, whatever happens in between: see docs/purchases.md.
class DirectSaleModel : public Owner {
 public:
  DirectSaleModel(GameApiClient& client, CurrencyModel& balances, StoreController& storeController,
                  SQLDatabase& clientDatabase, SignalDispatcher& signals);

  // Whether the signed-in player has paid for a batch that has not been sold.
  bool HasPaid() const { return FindPayment().has_value(); }
  // The batch that this payment was for. The server may have sold it although no response has arrived, so offer it
  // again. Empty when there is none, or when the server has refused it: then another batch can be chosen.
  std::vector<ItemData> FindPaidBatch() const;

  // Takes the payment, unless the player has paid already, and sells the batch. Never throws. Pass the screen that
  // shows the result: if it has gone by then, the lobby shows a success.
  Task<PurchaseCompleteResult> Buy(std::vector<ItemMove> batch, Ref<Owner> screen = nullptr);

 private:
  std::optional<PendingDelivery> FindPayment() const;
  std::optional<AgreedDirectSale> FindAgreed(const std::string& user) const;
  Task<PurchaseCompleteResult> Sell(PendingDelivery paid);
  Task<PurchaseCompleteResult> Request(PendingDelivery paid, std::string items);
  PurchaseCompleteResult OnRefusal(const PendingDelivery& paid, const RequestFailureException& refusal);

  GameApiClient& api;
  CurrencyModel& currencyModel;
  StoreController& store;
  SQLDatabase& database;
  SignalDispatcher& dispatcher;
};

}  // namespace Gavelon
