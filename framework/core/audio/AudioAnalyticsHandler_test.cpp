#include "framework/core/audio/AudioAnalyticsHandler.h"

#include <gtest/gtest.h>

#include "engine/core/PlatformInfo.h"
#include "testing/RecordedAnalytics.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

struct Settings final : IPlayerAudioConfigProvider {
  Settings(bool music, bool effects) : hasMusic(music), hasEffects(effects) {}
  bool IsSoundFXEnabled() const override { return hasEffects; }
  bool IsMusicEnabled() const override { return hasMusic; }
  bool hasMusic, hasEffects;
};

TEST(AudioAnalytics, EachSessionReportsWhatThePlayerHears) {
  struct Case {
    DeviceAudio device;
    Settings settings;
    std::string report;
    bool isEditor = false;
  };
  Testing::Stage stage;
  auto& platform = System<PlatformInfo>();
  for (const Case& each : std::vector<Case>{
           {{.Volume = 0.5}, {false, false}, "50-musicsfx_off-speaker-app"},
           {{.Volume = 0.999}, {false, true}, "99-music_off-speaker-app"},
           {{.Volume = 1, .IsUsingEarphones = true}, {true, false}, "100-sfx_off-earphones-app"},
           {{.HasBackgroundSound = true}, {true, true}, "0-musicsfx_on-speaker-back"},
           {{.Volume = 1, .IsUsingEarphones = true}, {false, false}, "0-musicsfx_off-speaker-app", true},
       }) {
    ISession session;
    Testing::RecordedAnalytics analytics;
    const AudioAnalyticsHandler handler(session, each.settings, analytics);
    EXPECT_TRUE(analytics.Reports.empty());
    session.SessionStart();
    platform.Audio = each.device;
    platform.IsEditor = each.isEditor;
    session.SessionStart();
    ASSERT_EQ(analytics.Reports.size(), 2);
    EXPECT_EQ(analytics.Reports.back(), "sound_state := " + each.report);
  }
}

}  // namespace
}  // namespace KvKit
