#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// The player's sound setting, saved across runs. Sound is on by default.
class AudioSettingsService {
 public:
  static constexpr char MUSIC_TOGGLE[] = "musicToggle";

  void Init();         // applies the saved setting
  bool ToggleAudio();  // returns the new state
  bool GetAudioState() const;

 private:
  void SetMuteState(bool isOn);
};

}  // namespace Gavelon
