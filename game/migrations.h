#pragma once

#include "framework/core/app/KvArguments.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Brings the client database of an earlier game up to date, before anything reads it. Versions that still have to be
// reached are run in order at the start; one that fails throws, and is tried again at the next. A new one raises the
// target version.
class DataMigrationMethods final : public IFixturesProvider {
 public:
  int TargetVersion() const override;  // the asset Migration/KvDataMigrationInfo says it; 0 without one
  Fixtures GetFixturesByVersion() override;
};

}  // namespace Gavelon
