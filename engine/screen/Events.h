#pragma once

#include <SDL.h>
#include <functional>

#include "engine/core/Vector.h"

namespace Engine {

// Hands what happened to the window, the pointer and the keys to the game's Input and AppEvents.
void PassEvent(const SDL_Event& event, const std::function<Vector2(Vector2)>& toCanvas);

// Letters are typed only while a widget wants them.
void FollowTextFocus();

// What the game has copied, to the other apps of the device.
void PassClipboard();

}  // namespace Engine
