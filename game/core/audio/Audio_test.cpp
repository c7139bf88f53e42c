/*
 * Runs the music and sound settings code against a real KvAudio on a test stage. The music test
 * follows one BgmManager through a series of calls, each step relying on the state left by the one
 * before, and compares the names of the playing clips. The settings test checks the mixer's volume
 * and the stored value side by side.
 */
#include <algorithm>
#include <fmt/ranges.h>
#include <gtest/gtest.h>

#include "engine/audio/AudioMixer.h"
#include "engine/audio/AudioSource.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/KvAudio.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/audio/AudioSettingsService.h"
#include "game/core/audio/BgmManager.h"
#include "game/core/constants/AssetConstants.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

class GameAudioTest : public testing::Test {
 protected:
  // Needed before each test body, because the code under test reaches audio through
  // KvApp::Audio().
  GameAudioTest() { stage.Runtime().Provide<IAudioManager, KvAudio>().Initialize(); }

  // The clips that play now, by name.
  std::string Playing() const {
    std::vector<std::string> names;
    for (const AudioSource* source : System<Scenes>().FindAll<AudioSource>())
      if (source->IsPlaying()) names.push_back(source->Clip->Name);
    // Sorted so that the result doesn't depend on the order in which the sources are found.
    std::ranges::sort(names);
    return fmt::format("{}", fmt::join(names, " + "));
  }

  Testing::Stage stage;
};

TEST_F(GameAudioTest, OneMainMusicPlaysAndGivesWayToACue) {
  BgmManager music;
  // Stopping before anything has been played must have no effect.
  music.StopCue();
  music.StopBmg(BGMFiles::Lobby);
  EXPECT_EQ(Playing(), "");
  music.PlayBgm(BGMFiles::Lobby);
  music.PlayBgm(BGMFiles::Lobby);
  EXPECT_EQ(Playing(), BGMFiles::Lobby);

  music.PlayCue(BGMFiles::PawnShop);
  music.PlayCue(BGMFiles::PawnShop);
  EXPECT_EQ(Playing(), BGMFiles::PawnShop);
  // The second cue replaces the first, while the main track stays paused underneath.
  music.PlayCue(BGMFiles::Avatar);
  music.PlayBgm(BGMFiles::Lobby);
  EXPECT_EQ(Playing(), BGMFiles::Avatar) << "the main music waits for the end of the cue";
  music.StopCue();
  EXPECT_EQ(Playing(), BGMFiles::Lobby);

  music.PlayBgm(BGMFiles::Auction);
  EXPECT_EQ(Playing(), BGMFiles::Auction);
  // Results isn't playing, so this request must leave Auction alone.
  music.StopBmg(BGMFiles::Results);
  EXPECT_EQ(Playing(), BGMFiles::Auction);
  music.StopBmg(BGMFiles::Auction);
  EXPECT_EQ(Playing(), "");
  music.PlayBgm(BGMFiles::Auction);
  stage.Pass(600, 1);
  EXPECT_EQ(Playing(), BGMFiles::Auction);
  EXPECT_EQ(stage.Log(), std::vector<std::string>{}) << "no stopped music is stopped again";
}

TEST_F(GameAudioTest, SoundIsOnUntilThePlayerTurnsItOff) {
  const auto volume = [] { return System<AudioMixer>().GetFloat("Volume"); };
  // The fallback is false, so a true result shows that Init() has stored the default.
  const auto stored = [] { return KvPlayerPrefs::Get(AudioSettingsService::MUSIC_TOGGLE, false); };
  AudioSettingsService settings;
  settings.Init();
  EXPECT_EQ(volume(), 0);
  EXPECT_TRUE(stored());
  EXPECT_FALSE(settings.ToggleAudio());
  EXPECT_EQ(volume(), -80);
  EXPECT_FALSE(stored());

  KvApp::Audio().SetMixerFloat("Volume", 0);  // as a new run begins
  // A new instance with the mixer reset to 0: the -80 can only come from the stored setting.
  AudioSettingsService().Init();
  EXPECT_EQ(volume(), -80);
  EXPECT_TRUE(settings.ToggleAudio());
  EXPECT_EQ(volume(), 0);
}

}  // namespace
}  // namespace Gavelon
