#pragma once

#include <cstdint>

namespace Engine {

class AudioMixer;

// Plays what the game's mixer mixes. Without a sound device it does nothing, and the game plays on in silence. It must
// end before the game does.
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
