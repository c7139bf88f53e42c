#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Format.h"
#include "game/Gavelon.h"

namespace KvKit {
class SQLDatabase;
}

namespace Gavelon {

// Which request brings the goods of a payment. The numbers are stored.
enum class PaymentKind {
  Unknown = 0,  // of earlier versions, or not asked for by this device: today's configuration decides
  Offer = 1,
  DirectSale = 2,
};

// A row of the client database: real money that a player has paid, for goods that the server hasn't confirmed yet.
struct PendingDelivery {
  std::string GameUserId;
  std::string ProductId;
  std::string Receipt;
  PaymentKind Kind = PaymentKind::Unknown;

  static constexpr std::string_view PrimaryKey = "Receipt";
  static constexpr std::string_view Secrets[] = {"Receipt"};
  static constexpr bool IsOwed = true;
};
BOOST_DESCRIBE_STRUCT(PendingDelivery, (), (GameUserId, ProductId, Receipt, Kind))

// A row of the client database: who has been shown the pay sheet for a product. The app store doesn't say whose a
// payment is, and it may come when another player has logged in.
struct ExpectedPayment {
  std::string GameUserId;
  std::string ProductId;
  PaymentKind Kind = PaymentKind::Unknown;
  std::string Id = Format("{0} {1} {2}", GameUserId, ProductId, static_cast<int>(Kind));

  static constexpr std::string_view PrimaryKey = "Id";
  static constexpr bool IsOwed = true;
};
BOOST_DESCRIBE_STRUCT(ExpectedPayment, (), (GameUserId, ProductId, Kind, Id))

// Takes payments over from the app store. At every moment a payment is unfinished there, or a row here, or both: see
// docs/purchases.md.
class PendingDeliveries {
 public:
  explicit PendingDeliveries(SQLDatabase& clientDatabase) : database(clientDatabase) {}

  // Call this before the pay sheet opens, and don't open it after a failure.
  bool Expect(const ExpectedPayment& payment);
  bool IsExpected(const ExpectedPayment& payment) const;
  void StopExpecting(const ExpectedPayment& payment);

  // Writes the payment's row, unless it exists, and only then completes the payment. The row belongs to the last player
  // who has asked for this payment, or else to the signed-in one. Empty when there is no such player or the row can't
  // be written: the payment then stays unfinished.
  std::optional<PendingDelivery> Accept(const std::string& receipt);
  // The same for the unfinished payments that no purchase waits for. Returns the rows of those that it has completed.
  std::vector<PendingDelivery> AcceptUnclaimed();

  std::vector<PendingDelivery> OfSignedInPlayer() const;

  // For a player who can never come back.
  void PassOn(const std::string& formerUser, const std::string& nextUser);

  // Call this only when the server has confirmed the goods, or has refused the receipt for good.
  void Remove(const std::string& receipt);

 private:
  std::optional<PendingDelivery> Write(const std::string& receipt);
  ExpectedPayment FindExpected(const std::string& productId) const;

  SQLDatabase& database;
};

}  // namespace Gavelon
