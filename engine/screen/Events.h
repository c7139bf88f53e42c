#pragma once

#include <SDL.h>
#include <functional>

#include "engine/core/Vector.h"

namespace Engine {

// Forwards an SDL event to the game's Input or AppEvents.
void PassEvent(const SDL_Event& event, const std::function<Vector2(Vector2)>& toCanvas);

// Enables SDL's text input, and the screen keyboard, only while a TextInput has the focus.
void FollowTextFocus();

// Puts the text that the game has copied on the system's clipboard.
void PassClipboard();

}  // namespace Engine
