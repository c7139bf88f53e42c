#include "game/store/StoreDao.h"

#include "framework/core/persistence/SQLDatabase.h"

namespace Gavelon {

template <class Row>
static std::optional<Row> Find(SQLDatabase& database, const std::string& productId) {
  return database.GetObjectOrDefault<Row>(Row::PrimaryKey, productId);
}

StoreProductTimersDAO StoreDao::GetProductStoreTimer(const std::string& productId, DateTime now) {
  if (const auto stored = Find<StoreProductTimersDAO>(database, productId)) return *stored;
  const StoreProductTimersDAO created{productId, now};
  database.InsertData(created);
  return created;
}

std::optional<StoreProductDailyCountDAO> StoreDao::GetProductDailyCount(const std::string& productId) const {
  return Find<StoreProductDailyCountDAO>(database, productId);
}

void StoreDao::SetProductDailyCount(const std::string& productId, int count, DateTime now) {
  database.InsertData(StoreProductDailyCountDAO{productId, now.Date(), count});
}

void StoreDao::ForgetDailyCounts() {
  for (const auto& row : database.GetTable<StoreProductDailyCountDAO>()) database.DeleteData(row);
}

std::optional<StoreProductOfferViewDAO> StoreDao::GetProductView(const std::string& productId) const {
  return Find<StoreProductOfferViewDAO>(database, productId);
}

void StoreDao::SetProductView(const std::string& productId, DateTime endOfferDate) {
  database.InsertData(StoreProductOfferViewDAO{productId, endOfferDate});
}

}  // namespace Gavelon
