#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <string_view>

#include "engine/data/DateTime.h"
#include "game/Gavelon.h"

namespace KvKit {
class SQLDatabase;
}

namespace Gavelon {

// When this device first listed an offer that has a time window.
struct StoreProductTimersDAO {
  std::string ProductId;
  DateTime CreateDateTimeUtc;

  static constexpr std::string_view PrimaryKey = "ProductId";
};
BOOST_DESCRIBE_STRUCT(StoreProductTimersDAO, (), (ProductId, CreateDateTimeUtc))

// How often an offer with a daily limit was bought on the last day on which it was.
struct StoreProductDailyCountDAO {
  std::string ProductId;
  DateTime LastPurchaseDateUtc;  // midnight
  int PurchaseCount = 0;

  static constexpr std::string_view PrimaryKey = "ProductId";
};
BOOST_DESCRIBE_STRUCT(StoreProductDailyCountDAO, (), (ProductId, LastPurchaseDateUtc, PurchaseCount))

// The end date that an offer had when the player saw it.
struct StoreProductOfferViewDAO {
  std::string ProductId;
  DateTime EndDate;

  static constexpr std::string_view PrimaryKey = "ProductId";
};
BOOST_DESCRIBE_STRUCT(StoreProductOfferViewDAO, (), (ProductId, EndDate))

// What the device remembers about offers: three tables of the client database. All dates are UTC. A write that fails is
// only logged.
class StoreDao {
 public:
  explicit StoreDao(SQLDatabase& clientDatabase) : database(clientDatabase) {}

  // Creates the row, with `now`, if there is none.
  StoreProductTimersDAO GetProductStoreTimer(const std::string& productId, DateTime now);

  std::optional<StoreProductDailyCountDAO> GetProductDailyCount(const std::string& productId) const;
  void SetProductDailyCount(const std::string& productId, int count, DateTime now);

  void ForgetDailyCounts();  // for another player: the limits are the player's

  std::optional<StoreProductOfferViewDAO> GetProductView(const std::string& productId) const;
  void SetProductView(const std::string& productId, DateTime endOfferDate);

 private:
  SQLDatabase& database;
};

}  // namespace Gavelon
