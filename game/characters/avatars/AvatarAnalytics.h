#pragma once

#include <map>

#include "game/characters/avatars/AvatarModel.h"

namespace Gavelon {

// Reports what the player has saved in the customisation screen, slot by slot.
void LogAvatarCustomization(const std::map<AvatarSlotCategory, AvatarAnalyticsInfo>& slots);

}  // namespace Gavelon
