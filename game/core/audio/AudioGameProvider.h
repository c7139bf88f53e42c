#pragma once

#include "framework/core/app/KvArguments.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The sound settings that the framework's analytics report when a session begins. Music and effects are always reported
// as off; AudioSettingsService has the player's real choice.
class AudioGameProvider final : public IPlayerAudioConfigProvider {
 public:
  bool IsSoundFXEnabled() const override { return false; }
  bool IsMusicEnabled() const override { return false; }
};

}  // namespace Gavelon
