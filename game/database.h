#pragma once

#include <memory>

#include "framework/core/persistence/SQLDatabase.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The game's own tables on this device, as "ClientPersistence.db". Preferences are elsewhere: see KvPlayerPrefs.
inline constexpr char ClientDatabaseName[] = "ClientPersistence";

// Creates the tables that are missing. A feature adds its row type to the list in database.cpp.
std::unique_ptr<SQLDatabase> OpenClientDatabase();

}  // namespace Gavelon
