#pragma once

#include "framework/core/app/KvArguments.h"
#include "game/Gavelon.h"

namespace Gavelon {

// What the framework reports of the game's sound when a session begins. The reports have always had music and effects
// as off; the player's choice is with AudioSettingsService.
class AudioGameProvider final : public IPlayerAudioConfigProvider {
 public:
  bool IsSoundFXEnabled() const override { return false; }
  bool IsMusicEnabled() const override { return false; }
};

}  // namespace Gavelon
