#include "framework/core/audio/AudioAnalyticsHandler.h"

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "engine/data/Rounding.h"

namespace KvKit {

namespace {

const char* StateOf(const IPlayerAudioConfigProvider& settings) {
  if (settings.IsMusicEnabled()) return settings.IsSoundFXEnabled() ? "musicsfx_on" : "sfx_off";
  return settings.IsSoundFXEnabled() ? "music_off" : "musicsfx_off";
}

}  // namespace

AudioAnalyticsHandler::AudioAnalyticsHandler(ISession& session, const IPlayerAudioConfigProvider& settings,
                                             IAnalytics& reportsTo)
    : playerAudioConfigProvider(settings), analytics(reportsTo) {
  session.SessionStart.Listen(*this, [this] { SetAudioUserProperties(); });
}

void AudioAnalyticsHandler::SetAudioUserProperties() {
  analytics.SetUserProperty("sound_state", GetFormattedPropertyString());
}

std::string AudioAnalyticsHandler::GetFormattedPropertyString() const {
  const auto& platform = System<PlatformInfo>();
  const DeviceAudio device = platform.IsEditor ? DeviceAudio{} : platform.Audio;
  return Format("{0}-{1}-{2}-{3}", Truncate(device.Volume * 100), StateOf(playerAudioConfigProvider),
                device.IsUsingEarphones ? "earphones" : "speaker", device.HasBackgroundSound ? "back" : "app");
}

}  // namespace KvKit
