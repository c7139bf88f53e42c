/*
 * Keeps the saved sound setting and the mixer's volume in step by changing both in one method.
 */
#include "game/core/audio/AudioSettingsService.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/persistence/KvPlayerPrefs.h"

namespace Gavelon {

// Also writes the setting back, so the default is stored after the first run.
void AudioSettingsService::Init() { SetMuteState(GetAudioState()); }

bool AudioSettingsService::ToggleAudio() {
  const bool isOn = !GetAudioState();
  SetMuteState(isOn);
  return isOn;
}

bool AudioSettingsService::GetAudioState() const { return KvPlayerPrefs::GetOrDefault(MUSIC_TOGGLE, true); }

// Despite the name, true means sound on.
void AudioSettingsService::SetMuteState(bool isOn) {
  KvApp::Audio().SetMixerFloat("Volume", isOn ? 0 : -80);
  KvPlayerPrefs::Set(MUSIC_TOGGLE, isOn);
}

}  // namespace Gavelon
