#pragma once

namespace Gavelon {

// Registers the scenes of all features. Called once, before the first scene opens. Each feature lists its own scenes in
// its `screens/<Feature>Scenes.cpp`, and has one line in scenes.cpp.
void RegisterScenes();

}  // namespace Gavelon
