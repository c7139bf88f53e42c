#pragma once

#include <atomic>
#include <cstdint>
#include <span>

#include "engine/core/Event.h"

namespace Engine {

class AudioMixer;

// Plays the output of the AudioMixer. While the game is in the background, such as in a minimised window, nothing is
// heard: the sounds go on in silence, because a paused device would play all that it has missed at once.
//
// Without a sound device the game runs in silence. Destroy the speaker before the mixer.
class Speaker {
 public:
  explicit Speaker(AudioMixer& mixer);
  ~Speaker();
  Speaker(const Speaker&) = delete;
  Speaker& operator=(const Speaker&) = delete;

  // Writes the next samples, as AudioMixer::Fill does. The device calls it on the audio thread.
  void Fill(std::span<float> leftAndRight);

 private:
  AudioMixer& mixer;
  std::atomic<float> volume = 1;
  float gain = 1;  // of the last sample
  Subscription pausing;
  Subscription resuming;
  std::uint32_t device = 0;
};

}  // namespace Engine
