#pragma once

#include <string_view>

#include "engine/core/Ref.h"
#include "engine/core/Task.h"
#include "game/startup/LoadingSequence.h"

namespace Gavelon {

// One step of the loading sequence. It belongs to the sequence and ends with it: write it as a function that takes the
// Ref first. A step that opens a scene as the only one is the last, for the router's scene goes.
struct LoadingStep {
  std::string_view Message;  // its key; without one, the text stays as it was
  Task<> (*Run)(Ref<LoadingSequence> loading);
};

// Who plays
Task<> CreateAccount(Ref<LoadingSequence> loading);
Task<> ValidateProfile(Ref<LoadingSequence> loading);
Task<> ClaimMissingRewards(Ref<LoadingSequence> loading);

// What there is to play with
Task<> UpdateConfigs(Ref<LoadingSequence> loading);

}  // namespace Gavelon
