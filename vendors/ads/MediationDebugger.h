#pragma once

#include <string>

#include "engine/core/Task.h"

namespace Vendors {

// Opens the sheet in which ScriptedAdNetwork tells testers about its ad units. The button "CloseDebugger" closes it.
Engine::Task<> OpenMediationDebugger(std::string units);

}  // namespace Vendors
