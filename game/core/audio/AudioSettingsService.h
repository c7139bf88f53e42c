#pragma once

#include "game/Gavelon.h"

namespace Gavelon {

// Whether the game is heard: the player's choice in the settings, kept across runs. Sound is on until they turn it off.
class AudioSettingsService {
 public:
  static constexpr char MUSIC_TOGGLE[] = "musicToggle";

  void Init();         // brings back what the player has chosen
  bool ToggleAudio();  // returns what holds from now on
  bool GetAudioState() const;

 private:
  void SetMuteState(bool isOn);
};

}  // namespace Gavelon
