#include "game/store/PendingDeliveries.h"

#include <algorithm>

#include "framework/core/persistence/SQLDatabase.h"
#include "framework/services/shop/IIAPManager.h"
#include "framework/services/shop/KvShop.h"
#include "framework/services/shop/ShopManager.h"
#include "game/core/api/GameApiClient.h"

namespace Gavelon {

std::optional<PendingDelivery> PendingDeliveries::Accept(const std::string& receipt, const std::string& user) {
  auto row = database.GetObjectOrDefault<PendingDelivery>(PendingDelivery::PrimaryKey, receipt);
  if (!row) row = Write(receipt, user);
  if (row) KvShop::IAP().CompletePayment(receipt);
  return row;
}

std::vector<PendingDelivery> PendingDeliveries::AcceptUnclaimed() {
  std::vector<PendingDelivery> rows;
  for (const Payment& payment : KvShop::Shop().UnclaimedPayments())
    if (const auto row = Accept(payment.Receipt, GameApiClient::SignedInUser())) rows.push_back(*row);
  return rows;
}

std::optional<PendingDelivery> PendingDeliveries::Write(const std::string& receipt, const std::string& user) {
  const std::vector<Payment> unfinished = KvShop::IAP().UnfinishedPayments();
  const auto payment = std::ranges::find(unfinished, receipt, &Payment::Receipt);
  if (payment == unfinished.end() || user.empty()) return std::nullopt;
  const PendingDelivery row{.GameUserId = user, .ProductId = payment->ProductId, .Receipt = receipt};
  return database.InsertData(row) ? std::optional(row) : std::nullopt;
}

std::vector<PendingDelivery> PendingDeliveries::OfSignedInPlayer() const {
  return database.ReadQuery<PendingDelivery>(TableOf<PendingDelivery>().SelectWhere("GameUserId"),
                                             "The pending deliveries can't be read: {0}",
                                             GameApiClient::SignedInUser());
}

void PendingDeliveries::Remove(const std::string& receipt) { database.DeleteData(PendingDelivery{.Receipt = receipt}); }

}  // namespace Gavelon
