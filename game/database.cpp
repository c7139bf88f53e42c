#include "game/database.h"

#include "game/pawnshop/PawnShopTimersDAO.h"

namespace Gavelon {

std::unique_ptr<SQLDatabase> OpenClientDatabase() {
  return std::make_unique<SQLDatabase>(ClientDatabaseName, TablesOf<PawnShopTimersDAO>());
}

}  // namespace Gavelon
