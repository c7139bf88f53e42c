#include "game/store/PendingDeliveries.h"

#include <algorithm>

#include "framework/core/persistence/SQLDatabase.h"
#include "framework/services/shop/IIAPManager.h"
#include "framework/services/shop/KvShop.h"
#include "framework/services/shop/ShopManager.h"
#include "game/core/api/GameApiClient.h"

namespace Gavelon {

template <class Row>
static std::vector<Row> Find(SQLDatabase& database, std::string_view column, const std::string& value) {
  return database.ReadQuery<Row>(TableOf<Row>().SelectWhere(column), "The payments can't be read: {0}", value);
}

bool PendingDeliveries::Expect(const ExpectedPayment& payment) {
  return !payment.GameUserId.empty() && database.InsertData(payment);
}

bool PendingDeliveries::IsExpected(const ExpectedPayment& payment) const {
  return database.GetObjectOrDefault<ExpectedPayment>(ExpectedPayment::PrimaryKey, payment.Id).has_value();
}

void PendingDeliveries::StopExpecting(const ExpectedPayment& payment) { database.DeleteData(payment); }

std::optional<PendingDelivery> PendingDeliveries::Accept(const std::string& receipt) {
  auto row = database.GetObjectOrDefault<PendingDelivery>(PendingDelivery::PrimaryKey, receipt);
  if (!row) row = Write(receipt);
  if (row) KvShop::IAP().CompletePayment(receipt);
  return row;
}

std::vector<PendingDelivery> PendingDeliveries::AcceptUnclaimed() {
  std::vector<PendingDelivery> rows;
  for (const Payment& payment : KvShop::Shop().UnclaimedPayments())
    if (const auto row = Accept(payment.Receipt)) rows.push_back(*row);
  return rows;
}

std::optional<PendingDelivery> PendingDeliveries::Write(const std::string& receipt) {
  const std::vector<Payment> unfinished = KvShop::IAP().UnfinishedPayments();
  const auto payment = std::ranges::find(unfinished, receipt, &Payment::Receipt);
  if (payment == unfinished.end()) return std::nullopt;
  const ExpectedPayment expected = FindExpected(payment->ProductId);
  if (expected.GameUserId.empty()) return std::nullopt;
  const PendingDelivery row{expected.GameUserId, expected.ProductId, receipt, expected.Kind};
  if (!database.InsertData(row)) return std::nullopt;
  StopExpecting(expected);
  return row;
}

// The newest row is the last.
ExpectedPayment PendingDeliveries::FindExpected(const std::string& productId) const {
  const auto expected = Find<ExpectedPayment>(database, "ProductId", productId);
  return expected.empty() ? ExpectedPayment{GameApiClient::SignedInUser(), productId} : expected.back();
}

std::vector<PendingDelivery> PendingDeliveries::OfSignedInPlayer() const {
  return Find<PendingDelivery>(database, "GameUserId", GameApiClient::SignedInUser());
}

void PendingDeliveries::PassOn(const std::string& formerUser, const std::string& nextUser) {
  for (PendingDelivery& paid : Find<PendingDelivery>(database, "GameUserId", formerUser)) {
    paid.GameUserId = nextUser;
    database.InsertData(paid);
  }
  for (const ExpectedPayment& expected : Find<ExpectedPayment>(database, "GameUserId", formerUser))
    if (Expect({nextUser, expected.ProductId, expected.Kind})) StopExpecting(expected);
}

void PendingDeliveries::Remove(const std::string& receipt) { database.DeleteData(PendingDelivery{.Receipt = receipt}); }

}  // namespace Gavelon
