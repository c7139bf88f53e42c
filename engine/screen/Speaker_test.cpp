/*
 * Plays tones through the real mixer and reads the speaker's output by calling Fill, as the audio
 * thread would. Pausing and resuming are sent as app events, and each call of isHeard moves the
 * sound on by a tenth of a second. So the test decides exactly how much time passes.
 */
#include "engine/screen/Speaker.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/core/AppEvents.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"

namespace Engine {
namespace {

TEST(Speaker, InTheBackgroundSoundsGoOnUnheard) {
  setenv("SDL_AUDIODRIVER", "none", true);  // no device: the test reads the samples itself
  Runtime runtime;
  System<Console>().quiet = true;
  Speaker speaker(System<AudioMixer>());
  const auto play = [](double seconds) -> AudioSource& {
    const SoundRecipe tone{.length = seconds, .volume = 0.5, .voices = {{.wave = Wave::Square, .note = "100"}}};
    auto& source = System<Scenes>().CreateObject("player").Add<AudioSource>();
    source.Clip = std::make_shared<AudioClip>("tone", tone);
    source.Play();
    return source;
  };
  const auto isHeard = [&] {
    std::vector<float> buffer(2 * AudioClip::SamplesPerSecond / 10);
    speaker.Fill(buffer);
    return std::ranges::max(buffer) > 0.1f;
  };
  const auto waitForSamples = [&](const AudioSource& source) {  // a worker thread renders them
    while (!source.Clip->Samples()) runtime.Frame(0);
  };
  EXPECT_FALSE(isHeard());
  AudioSource& music = play(100);
  waitForSamples(music);
  EXPECT_TRUE(isHeard());

  System<AppEvents>().Paused();
  isHeard();  // it fades over one buffer
  const AudioSource& chime = play(0.3);
  waitForSamples(chime);
  // Four buffers last 0.4 seconds, longer than the chime, which therefore ends unheard.
  for (int i = 0; i < 4; ++i) EXPECT_FALSE(isHeard());
  music.Stop();
  System<AppEvents>().Resumed();
  // The gain climbs from 0 to 1 within this buffer, so the next one is at full volume and its
  // silence means that nothing plays.
  isHeard();
  EXPECT_FALSE(isHeard()) << "the chime is over";
  waitForSamples(play(0.3));
  EXPECT_TRUE(isHeard());
}

}  // namespace
}  // namespace Engine
