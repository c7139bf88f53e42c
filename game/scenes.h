#pragma once

namespace Gavelon {

// Gives every scene of the game its name. It happens once, before the first one opens; the game begins with the first
// of the list in scenes.cpp.
void RegisterScenes();

}  // namespace Gavelon
