/*
 * Plays background music through two handles, one for the main track and one for the cue that
 * interrupts it.
 */
#include "game/core/audio/BgmManager.h"

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"

namespace Gavelon {

static void StopIfAny(const KvAudioHandle& music) {
  if (!music.IsStopped()) music.Stop();
}

void BgmManager::PlayBgm(std::string_view bgmKey) {
  if (KvApp::Audio().IsSoundPlaying(bgmKey)) return;
  StopIfAny(currentBgm);
  currentBgm = KvApp::Audio().PlaySound(bgmKey);
}

void BgmManager::StopBmg(std::string_view bgmKey) {
  if (KvApp::Audio().IsSoundPlaying(bgmKey)) StopIfAny(currentBgm);
}

void BgmManager::PlayCue(std::string_view bgmKey) {
  if (KvApp::Audio().IsSoundPlaying(bgmKey)) return;
  // Paused rather than stopped, so that StopCue() can resume it. When one cue follows another, the
  // main track is already paused and stays so.
  if (currentBgm.IsPlaying()) currentBgm.Pause();
  StopIfAny(cueBgm);
  cueBgm = KvApp::Audio().PlaySound(bgmKey);
}

void BgmManager::StopCue() {
  StopIfAny(cueBgm);
  if (currentBgm.IsPaused()) currentBgm.Resume();
}

}  // namespace Gavelon
