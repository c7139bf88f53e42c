#include "game/characters/powers/screens/PowerImage.h"

#include <utility>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "framework/core/logging/KvDebug.h"

namespace Gavelon {

std::string PowerIconKey(std::string_view powerId) {
  std::string key = "Powers/icon_" + std::string(powerId);
  if (System<Assets>().HasPicture(key)) return key;
  KvDebug::LogError(Format("Failed to load power asset! {0} ", powerId));
  return "";
}

Task<> PowerImage::LoadPowerAsset(std::string powerId) {
  SetPicture(co_await System<Assets>().LoadPicture(PowerIconKey(powerId)));
}

PowerImage& AddPowerImage(WidgetParent parent, std::string name) {
  return AddWidget<PowerImage>(parent, std::move(name));
}

}  // namespace Gavelon
