#pragma once

#include <string_view>

#include "framework/core/audio/KvAudioHandle.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Background music: one main track at a time, and a cue that replaces it while a screen is open. BGMFiles names the
// tracks. A track that is already playing is not restarted.
class BgmManager {
 public:
  void PlayBgm(std::string_view bgmKey);
  void StopBmg(std::string_view bgmKey);  // stops the main track, if this one is playing

  void PlayCue(std::string_view bgmKey);
  void StopCue();  // resumes the main track

 private:
  KvAudioHandle currentBgm;
  KvAudioHandle cueBgm;
};

}  // namespace Gavelon
