#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// Apple's permission to track the player across other apps. This build has no plug-in for it: it never asks, and
// reports the permission as granted.
class IDFAController {
 public:
  void TriggerCompleteTrackingFlow() {}
  bool HasAcceptedToTrack() const { return true; }
};

}  // namespace Gavelon
