#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

std::string PowerIconKey(std::string_view powerId);

// The icon of a power. If it can't be loaded, it stays blank and logs an error.
class PowerImage final : public Image {
 public:
  Task<> LoadPowerAsset(std::string powerId);
  void SetGrayIntensity(float value) { Style.greyness = value; }  // 1: fully grey
};

PowerImage& AddPowerImage(WidgetParent parent, std::string name);

}  // namespace Gavelon
