#include "game/database.h"

#include "game/pawnshop/directsale/DirectSaleModel.h"
#include "game/pawnshop/shop/PawnShopTimersDAO.h"
#include "game/progression/milestones/MilestoneUnlockDao.h"
#include "game/store/PendingDeliveries.h"
#include "game/store/StoreDao.h"

namespace Gavelon {

std::unique_ptr<SQLDatabase> OpenClientDatabase() {
  return std::make_unique<SQLDatabase>(
      ClientDatabaseName,
      TablesOf<PawnShopTimersDAO, MilestoneUnlockDao, StoreProductTimersDAO, StoreProductDailyCountDAO,
               StoreProductOfferViewDAO, PendingDelivery, ExpectedPayment, AgreedDirectSale>());
}

}  // namespace Gavelon
