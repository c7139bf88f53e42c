#pragma once

#include "framework/core/ui/KvSingleton.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Starts the framework with the game's providers. When the framework is ready, it opens the scene of
// GameInitialization.
class KvInitialization final : public KvSingleton<KvInitialization> {
 public:
  static constexpr char SceneName[] = "KvInitialization";

  void Created() override;
  void Started() override;
};

void BuildKvInitialization(Object& root);

}  // namespace Gavelon
