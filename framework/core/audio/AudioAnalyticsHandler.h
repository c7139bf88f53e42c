#pragma once

#include <string>

#include "engine/core/Owner.h"
#include "framework/core/analytics/IAnalytics.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/core/app/ISession.h"
#include "framework/core/app/KvArguments.h"

namespace KvKit {

// Reports the audio setup at the start of each session: the device's volume in percent, the game's music and sound
// switches, earphones or speaker, and whether another app plays sound. For example "50-musicsfx_on-earphones-app".
class AudioAnalyticsHandler final : public IKvAppComponent, public Owner {
 public:
  AudioAnalyticsHandler(ISession& session, const IPlayerAudioConfigProvider& settings, IAnalytics& reportsTo);

  void SetAudioUserProperties();

 private:
  std::string GetFormattedPropertyString() const;

  const IPlayerAudioConfigProvider& playerAudioConfigProvider;
  IAnalytics& analytics;
};

}  // namespace KvKit
