#pragma once

#include "framework/core/ui/KvSingleton.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The start of everything: gives the framework what is the game's own, and starts it. When it is ready, it opens the
// scene of GameInitialization.
class KvInitialization final : public KvSingleton<KvInitialization> {
 public:
  static constexpr char SceneName[] = "KvInitialization";

  void Created() override;
  void Started() override;
};

void BuildKvInitialization(Object& root);

}  // namespace Gavelon
