#include "game/migrations.h"

#include <filesystem>
#include <stdexcept>

#include "engine/assets/Assets.h"
#include "engine/core/Clock.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "framework/core/persistence/KvDatabase.h"
#include "game/database.h"
#include "game/pawnshop/shop/PawnShopTimersDAO.h"

namespace Gavelon {

// Adds missing columns to the pawn shop's table, and changes every row.
template <class Change>
static void MigrateTimers(std::string_view migration, Change change) {
  const auto file = System<PlatformInfo>().DataFolder / (std::string(ClientDatabaseName) + ".db");
  if (!std::filesystem::exists(file)) {
    KvDebug::Log(Format("{0} won't run. Database not found. This is an expected behaviour", migration));
    return;
  }
  KvDebug::Log(Format("Running {0}", migration));
  KvDatabase database(ClientDatabaseName, file);
  database.CreateTable<PawnShopTimersDAO>();
  auto timers = database.GetTable<PawnShopTimersDAO>();
  for (PawnShopTimersDAO& timer : timers) change(timer);
  if (!database.InsertData(timers))
    throw std::runtime_error(Format("{0} can't write the pawn shop's timers", migration));
}

int DataMigrationMethods::TargetVersion() const {
  const JsonDocument info(System<Assets>().ReadText("Migration/KvDataMigrationInfo").value_or("{}"));
  return info["targetMigrationVersion"].Int();
}

IFixturesProvider::Fixtures DataMigrationMethods::GetFixturesByVersion() {
  const auto toV1 = [] {
    MigrateTimers("DBMigrationV1", [](PawnShopTimersDAO& timer) {
      timer.OffersRefused = 0;
      timer.IsFastOffer = false;
    });
  };
  const auto toV2 = [] {
    MigrateTimers("DBMigrationV2", [now = System<Clock>().LocalNow()](PawnShopTimersDAO& timer) {
      timer.RenewEnergySpent = 0;
      timer.RenewHCSpent = 0;
      timer.PawnTime = now;
    });
  };
  return {{1, toV1}, {2, toV2}};
}

}  // namespace Gavelon
