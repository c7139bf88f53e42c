#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The answer to "PopupAvatarQuitConfirmation". Without one, the player stays in the customisation screen.
enum class AvatarQuitAnswer { Save, Discard };

void BuildAvatarQuitConfirmation(Object& root);
void BuildAvatarOnboarding(Object& root);

}  // namespace Gavelon
