#pragma once

#include <string_view>

#include "framework/core/audio/KvAudioHandle.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The music behind the game: one main piece at a time, and a cue that a screen plays in its place while it is open. The
// pieces stand in BGMFiles. One that is playing already goes on as it is.
class BgmManager {
 public:
  void PlayBgm(std::string_view bgmKey);
  void StopBmg(std::string_view bgmKey);  // the main music, if this piece is playing

  void PlayCue(std::string_view bgmKey);
  void StopCue();  // the main music goes on where it was

 private:
  KvAudioHandle currentBgm;
  KvAudioHandle cueBgm;
};

}  // namespace Gavelon
