#pragma once

#include <algorithm>
#include <cstddef>
#include <string>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/drawing/Canvas.h"

// What the pay sheet and the placeholder ad share. Both belong to the phone, not to the game: they lie over all scenes
// and outlast them, use the device's language, and have none of the game's colours.
namespace Vendors {

// Opens an empty scene in the device's layer, and returns its root.
inline Engine::Task<Engine::Ref<Engine::Object>> OpenSheetScene(const std::string& name) {
  auto& scenes = Engine::System<Engine::Scenes>();
  if (!scenes.IsRegistered(name)) scenes.Register(name, [](Engine::Object&) {}, Engine::Layer::Device);
  return scenes.LoadAdditive(name);
}

// The row whose `Language` is the device's, or else the first one.
template <class Texts, std::size_t Count>
const Texts& InDeviceLanguage(const Texts (&translations)[Count]) {
  const auto found = std::ranges::find(translations, Engine::System<Engine::PlatformInfo>().Language, &Texts::Language);
  return found == std::end(translations) ? translations[0] : *found;
}

constexpr Engine::BoxStyle Flat(Engine::Color color, float radius = 0) {
  return {.top = color, .bottom = color, .radius = radius, .borderColor = {}};
}

}  // namespace Vendors
