#include "game/core/persistence/ClientDatabase.h"

#include "framework/core/persistence/SQLDatabase.h"
#include "game/pawnshop/PawnShopTimersDAO.h"

namespace Gavelon {

std::unique_ptr<IDatabase> OpenClientDatabase() {
  return std::make_unique<SQLDatabase>(ClientDatabaseName, TablesOf<PawnShopTimersDAO>());
}

}  // namespace Gavelon
