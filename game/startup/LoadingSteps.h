#pragma once

#include <string_view>

#include "engine/core/Ref.h"
#include "engine/core/Task.h"
#include "game/startup/LoadingSequence.h"

namespace Gavelon {

// One step of the loading sequence. The Ref as first parameter makes the sequence its owner, so the step is cancelled
// with it. A step that loads a screen must be the last, because that unloads the router's scene.
struct LoadingStep {
  std::string_view Message;  // a text key; empty keeps the previous message
  Task<> (*Run)(Ref<LoadingSequence> loading);
};

// ProfileSteps.cpp
Task<> RequireAccount(Ref<LoadingSequence> loading);
Task<> ValidateProfile(Ref<LoadingSequence> loading);
Task<> DetectOtherGameUser(Ref<LoadingSequence> loading);
Task<> ClaimMissingRewards(Ref<LoadingSequence> loading);

// ConfigSteps.cpp
Task<> UpdateConfigs(Ref<LoadingSequence> loading);

}  // namespace Gavelon
