#include "game/database.h"

#include "game/pawnshop/PawnShopTimersDAO.h"
#include "game/progression/milestones/MilestoneUnlockDao.h"

namespace Gavelon {

std::unique_ptr<SQLDatabase> OpenClientDatabase() {
  return std::make_unique<SQLDatabase>(ClientDatabaseName, TablesOf<PawnShopTimersDAO, MilestoneUnlockDao>());
}

}  // namespace Gavelon
