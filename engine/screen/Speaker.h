#pragma once

#include <cstdint>

namespace Engine {

class AudioMixer;

// Plays the output of the AudioMixer. Without a sound device it does nothing, and the game runs in silence. Destroy it
// before the mixer.
class Speaker {
 public:
  explicit Speaker(AudioMixer& mixer);
  ~Speaker();
  Speaker(const Speaker&) = delete;
  Speaker& operator=(const Speaker&) = delete;

 private:
  std::uint32_t device = 0;
};

}  // namespace Engine
