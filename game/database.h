#pragma once

#include <memory>

#include "framework/core/persistence/SQLDatabase.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The game's own tables on this device, as "ClientPersistence.db". Preferences are elsewhere: see KvPlayerPrefs.
inline constexpr char ClientDatabaseName[] = "ClientPersistence";

// Makes the tables that are missing. A new kind of row joins the list in the source.
std::unique_ptr<SQLDatabase> OpenClientDatabase();

}  // namespace Gavelon
