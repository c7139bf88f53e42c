#pragma once

#include "engine/core/Scenes.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/Stage.h"

namespace Testing {

// Waits until an opened chest is revealed, and taps through all of its cards.
inline void TapThroughReveal(Stage& stage) {
  const auto find = [] { return Engine::System<Engine::Scenes>().FindRoot(Gavelon::SceneNameConstants::GachaOpen); };
  stage.PassUntil(find, 30);
  Engine::Object* opened = find();
  if (!opened) return;
  for (const Engine::Ref<Engine::Object> reveal = *opened; reveal; stage.Pass(1)) {
    stage.Pass(2, 0.05);
    stage.TapAt({540, 900});
  }
}

}  // namespace Testing
