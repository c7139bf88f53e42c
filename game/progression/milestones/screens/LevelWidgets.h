#pragma once

#include <string>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

// The widgets that the trophy bar, the level-up popup and the milestones screen share.
namespace Gavelon {

// The star in which a level is written.
class LevelStar final : public Image {
 public:
  Ref<Label> number;
};
LevelStar& AddLevelStar(WidgetParent parent, float size);

// The key of the badge for a city reward. If the city or its badge is unknown, logs an error and returns an empty key.
std::string CityBadgeOf(const std::string& cityId);

}  // namespace Gavelon
