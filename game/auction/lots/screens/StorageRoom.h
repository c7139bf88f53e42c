#pragma once

#include <string>

#include "engine/core/Object.h"
#include "game/auction/lots/LotLayout.h"

// The look of a storage unit: its yard, front, roller door and the room behind it. The pictures are the drawings
// KEY/yard, KEY/front, KEY/door, KEY/floor, KEY/wall and KEY/back; see assets/Drawings/auction/storage.txt.

namespace Gavelon {

class StorageDisplay;

// The units of the screen in one metre at a unit's door, while the camera rests. The cards of a lot use it as their
// Resolution, so the largest pictures are shown unscaled.
inline constexpr float StorageResolution = 3;

bool HasStorageRoom(const std::string& key);

// Adds a closed, empty unit. Its origin is the middle of the door's sill.
StorageDisplay& AddStorageRoom(Object& parent, const std::string& key, int unitNumber, const Floor& floor);

}  // namespace Gavelon
