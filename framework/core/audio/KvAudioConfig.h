#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <vector>

#include "framework/core/utils/FloatRange.h"

namespace KvKit {

// How a sound is played: one entry of a file in assets/KvAudio/. An entry without clips there plays the recipe of its
// own name.
struct KvAudioConfigEntry {
  std::string soundName;
  std::vector<std::string> audioClips;  // its variations: recipes below assets/Audio/Sounds/
  std::string audioGroup;               // of the mixer
  bool isLoop = true;
  int simultaneous = 1;  // one more than this many play at once
  double cooldown = 0;   // milliseconds from one start to the next
  FloatRange Pitch{1, 1};
  FloatRange Volume{1, 1};
};
BOOST_DESCRIBE_STRUCT(KvAudioConfigEntry, (),
                      (soundName, audioClips, audioGroup, isLoop, simultaneous, cooldown, Pitch, Volume))

struct KvAudioConfig {
  std::vector<KvAudioConfigEntry> audioEntries;
};
BOOST_DESCRIBE_STRUCT(KvAudioConfig, (), (audioEntries))

}  // namespace KvKit
