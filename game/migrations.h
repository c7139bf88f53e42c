#pragma once

#include "framework/core/app/KvArguments.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Migrates the client database of an earlier version before anything reads it. Pending migrations run in order at
// start-up. One that fails throws, and runs again at the next start. A new migration must raise the target version.
class DataMigrationMethods final : public IFixturesProvider {
 public:
  int TargetVersion() const override;  // from the asset Migration/KvDataMigrationInfo; 0 without it
  Fixtures GetFixturesByVersion() override;
};

}  // namespace Gavelon
