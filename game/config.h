#pragma once

#include <span>
#include <string_view>

#include "engine/core/Ref.h"
#include "engine/core/Task.h"
#include "game/core/config/ConfigSection.h"

namespace Gavelon {

// All sections of the server's configuration, in loading order. A feature adds its own to the table in config.cpp.
std::span<const ConfigSection> ConfigSections();

class LoadingSequence;

// A request that runs between two sections, such as reloading the balances. It shares the sections' step numbers, and
// runs after the sections of its own step.
struct ConfigStepTask {
  int step;
  std::string_view stepName;
  Task<> (*run)(Ref<LoadingSequence> loading);
};

// All of those, in loading order. Their table is in config.cpp too.
std::span<const ConfigStepTask> ConfigStepTasks();

// Creates an empty repository for each section and registers it in GameServices under its own type.
void RegisterConfigRepositories();

}  // namespace Gavelon
