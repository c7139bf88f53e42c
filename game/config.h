#pragma once

#include <span>

#include "game/core/config/ConfigSection.h"

namespace Gavelon {

// All sections of the server's configuration, in loading order. A feature adds its own to the table in config.cpp.
std::span<const ConfigSection> ConfigSections();

// Creates an empty repository for each section and registers it in GameServices under its own type.
void RegisterConfigRepositories();

}  // namespace Gavelon
