#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Empty for a power that is newer than this version of the game. That is logged.
std::string PowerIconKey(std::string_view powerId);

// The icon of a power. It stays blank if there is none.
class PowerImage final : public Image {
 public:
  Task<> LoadPowerAsset(std::string powerId);
  void SetGrayIntensity(float value) { Style.greyness = value; }  // 1: fully grey
};

PowerImage& AddPowerImage(WidgetParent parent, std::string name);

}  // namespace Gavelon
