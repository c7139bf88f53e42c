#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// Apple's own question whether the app may follow its player across other apps. This build has no plug-in for it: it
// doesn't ask, and counts as allowed.
class IDFAController {
 public:
  void TriggerCompleteTrackingFlow() {}
  bool HasAcceptedToTrack() const { return true; }
};

}  // namespace Gavelon
