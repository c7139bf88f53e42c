#include "game/characters/powers/screens/PowerImage.h"

#include <utility>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "framework/core/logging/KvDebug.h"

namespace Gavelon {

std::string PowerIconKey(std::string_view powerId) { return "Powers/icon_" + std::string(powerId); }

Task<> PowerImage::LoadPowerAsset(std::string powerId) {
  SetPicture(co_await System<Assets>().LoadPicture(PowerIconKey(powerId)));
  if (!Style.picture) KvDebug::LogError("Failed to load power asset! " + powerId + " ");
}

PowerImage& AddPowerImage(WidgetParent parent, std::string name) {
  return AddWidget<PowerImage>(parent, std::move(name));
}

}  // namespace Gavelon
