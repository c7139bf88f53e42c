/*
 * Checks how sounds are synthesized and played, without an audio device. The first test renders
 * the recipes in the sound folder and measures the samples. The others share a fixture whose tone
 * passes through a two-level mixer. They drive time by hand: Frame moves the engine on, and Fill
 * draws the output that is measured.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/audio/AudioSource.h"
#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/data/Record.h"

namespace Engine {
namespace {

TEST(SoundRecipeTest, EveryRecipeIsFinishedWithinItsLengthAndLoudness) {
  Runtime runtime;
  const Assets& assets = System<Assets>();
  int count = 0;
  for (const std::string& path : assets.TextsIn("Audio/Sounds")) {
    for (auto& [name, recipe] : FromJson<std::map<std::string, SoundRecipe>>(*assets.ReadText(path))) {
      ++count;
      const int rate = 8'000;
      const std::vector<float> samples = Render(recipe, rate);
      ASSERT_EQ(samples.size(), static_cast<size_t>(std::lround(recipe.length * rate))) << name;
      float loudest = 0, loudestStep = 0, atEnd = 0;
      for (size_t i = 0; i < samples.size(); ++i) {
        loudest = std::max(loudest, std::abs(samples[i]));
        // The largest jump between neighbouring samples is the yardstick for a loop's seam: a jump
        // from last to first that is no larger doesn't stand out.
        if (i > 0) loudestStep = std::max(loudestStep, std::abs(samples[i] - samples[i - 1]));
        if (i > samples.size() * 9 / 10) atEnd = std::max(atEnd, std::abs(samples[i]));
      }
      EXPECT_NEAR(loudest, recipe.volume, 0.001) << name;
      EXPECT_LT(recipe.volume, 0.7) << name;
      if (recipe.loops)
        EXPECT_LE(std::abs(samples.front() - samples.back()), loudestStep) << name << " clicks where it begins again";
      else
        EXPECT_LT(atEnd, loudest / 4) << name << " is cut off";
    }
  }
  // Without this, a folder that yields no recipes would pass, as the loops would check nothing.
  EXPECT_GT(count, 60);
}

class AudioTest : public testing::Test {
 protected:
  AudioTest() {
    // A note that starts with a digit is read as hertz, so this is a 100 Hz wave that peaks at
    // 0.5.
    SoundRecipe tone{.length = 0.5, .volume = 0.5, .voices = {{.wave = Wave::Square, .note = "100"}}};
    source.Clip = std::make_shared<AudioClip>("tone", tone);
    source.Group = mixer.FindGroup("Music");
  }

  // The output of the next hundredth of a second.
  float OutputLevel() {
    std::vector<float> buffer(2 * AudioClip::SamplesPerSecond / 100);
    mixer.Fill(buffer);
    float loudest = 0;
    for (const float sample : buffer) loudest = std::max(loudest, std::abs(sample));
    return loudest;
  }
  // Call Play first: the loop ends when a nonzero sample arrives. Frames of zero length let the
  // engine work without moving the clocks on.
  void WaitForFirstSamples() {
    while (OutputLevel() == 0) runtime.Frame(0);  // a worker thread renders the clip
  }

  // Must stay the first member: the mixer and the source are references initialised through it, in
  // order of declaration.
  Runtime runtime;
  AudioMixer& mixer = runtime.Provide<AudioMixer>(
      AudioMixerData{.groups = {{.name = "Master"}, {.name = "Music", .parent = "Master"}},
                     .snapshots = {{.name = "Default"}, {.name = "Quiet", .volumes = {{"Music", -40}}}},
                     .parameters = {{"Volume", "Master"}}});
  AudioSource& source = System<Scenes>().CreateObject("player").Add<AudioSource>();
};

TEST_F(AudioTest, ASourcePlaysForItsLengthWithoutADevice) {
  System<Clock>().SetScale(0);  // sounds play on while the game is paused
  source.Play();
  runtime.Frame(0.4);
  EXPECT_TRUE(source.IsPlaying());
  source.Pause();
  EXPECT_FALSE(source.IsPlaying());
  runtime.Frame(10);
  source.Play();
  EXPECT_TRUE(source.IsPlaying()) << "on from where it was";
  // 0.4 s before the pause and 0.11 s after it make 0.51 s, just past the 0.5 s clip. The 10 s in
  // between don't count.
  runtime.Frame(0.11);
  EXPECT_FALSE(source.IsPlaying());

  source.Loop = true;
  source.Play();
  runtime.Frame(3600);
  EXPECT_TRUE(source.IsPlaying());
  source.GetObject().SetActive(false);
  EXPECT_FALSE(source.IsPlaying());
}

// Even if its first sample is loud: a jump from silence is heard as a click.
TEST_F(AudioTest, ALoopBeginsSilently) {
  source.Loop = true;
  source.Play();
  float first = 0;
  while (first == 0) {
    std::vector<float> buffer(2000);
    mixer.Fill(buffer);
    runtime.Frame(0);
    first = std::abs(buffer[20]);
  }
  EXPECT_LT(first, 0.01);
}

TEST_F(AudioTest, VolumesOfGroupsSnapshotsAndParametersReachTheDevice) {
  source.Loop = true;
  source.Play();
  WaitForFirstSamples();
  EXPECT_NEAR(OutputLevel(), 0.5, 0.01);

  Subscription ad = System<Clock>().Hold();
  runtime.Frame(0);
  OutputLevel();
  EXPECT_EQ(OutputLevel(), 0);
  ad.Cancel();
  runtime.Frame(0);
  OutputLevel();

  // -20 decibels is a factor of 0.1, so the 0.5 peak should fall to 0.05. The parameter acts on
  // Master, the parent of the source's group.
  EXPECT_TRUE(mixer.SetFloat("Volume", -20));
  EXPECT_FALSE(mixer.SetFloat("Loudness", -20));
  EXPECT_EQ(mixer.GetFloat("Volume"), -20);
  OutputLevel();  // the gain ramps over one buffer
  EXPECT_NEAR(OutputLevel(), 0.05, 0.005);
  mixer.SetFloat("Volume", -80);
  OutputLevel();
  EXPECT_EQ(OutputLevel(), 0);
  mixer.SetFloat("Volume", 0);

  mixer.SetUnscaledTime(true);
  System<Clock>().SetScale(0);
  mixer.TransitionTo(*mixer.FindSnapshot("Quiet"), 2);
  runtime.Frame(1);
  // The blend is linear in decibels: half of -40 is -20, a gain of 0.1. Blending the gains
  // themselves would give about 0.5.
  EXPECT_NEAR(mixer.Gain(source.Group), 0.1, 0.001) << "half-way: 20 of 40 decibels";
  runtime.Frame(1);
  EXPECT_NEAR(mixer.Gain(source.Group), 0.01, 0.001);

  mixer.TransitionTo(*mixer.FindSnapshot("Default"), 0);
  OutputLevel();
  EXPECT_GT(OutputLevel(), 0.4);
  source.Stop();
  OutputLevel();
  EXPECT_EQ(OutputLevel(), 0);
}

}  // namespace
}  // namespace Engine
