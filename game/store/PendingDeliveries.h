#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/Gavelon.h"

namespace KvKit {
class SQLDatabase;
}

namespace Gavelon {

// A row of the client database: real money that a player has paid, for goods that the server hasn't confirmed yet.
struct PendingDelivery {
  std::string GameUserId;
  std::string ProductId;
  std::string Receipt;

  static constexpr std::string_view PrimaryKey = "Receipt";
  static constexpr std::string_view Secrets[] = {"Receipt"};
};
BOOST_DESCRIBE_STRUCT(PendingDelivery, (), (GameUserId, ProductId, Receipt))

// Takes payments over from the app store. At every moment a payment is unfinished there, or a row here, or both: see
// docs/purchases.md.
class PendingDeliveries {
 public:
  explicit PendingDeliveries(SQLDatabase& clientDatabase) : database(clientDatabase) {}

  // Writes the payment's row for the player who has paid, unless it exists, and only then completes the payment. Empty,
  // and the payment stays unfinished, when there is no such player or the row can't be written.
  std::optional<PendingDelivery> Accept(const std::string& receipt, const std::string& user);
  // The same for the unfinished payments that no purchase waits for. The app store doesn't say whose they are, so the
  // signed-in player gets them. Returns the rows of those that it has completed.
  std::vector<PendingDelivery> AcceptUnclaimed();

  std::vector<PendingDelivery> OfSignedInPlayer() const;

  // Call this only when the server has confirmed the goods, or has refused the receipt for good.
  void Remove(const std::string& receipt);

 private:
  std::optional<PendingDelivery> Write(const std::string& receipt, const std::string& user);

  SQLDatabase& database;
};

}  // namespace Gavelon
