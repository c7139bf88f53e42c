#pragma once

#include <string_view>

#include "engine/core/Vector.h"
#include "framework/core/audio/KvAudioConfig.h"
#include "framework/core/audio/KvAudioHandle.h"

namespace KvKit {

// Plays the game's sounds by name.
//
//   KvApp::Audio().PlaySound("sfx_button_select");
//
// Rules:
// - Each call picks a random variation of the sound, unless it names one.
// - An additive sound plays along with its other copies, unless there are too many (`simultaneous`) or it is too soon
//   (`cooldown`). Any other sound starts only when no copy of it plays or is paused.
// - A refused sound returns an invalid handle and logs nothing. An unknown sound returns one too, and logs an error.
//   No function throws.
// - Sounds play on when scenes change. A loop plays until it is stopped.
class IAudioManager {
 public:
  static constexpr int AnyVariation = -1;

  virtual ~IAudioManager() = default;

  virtual KvAudioHandle PlaySound(std::string_view name, bool additively = true, int variation = AnyVariation) = 0;
  virtual KvAudioHandle PlaySound(const KvAudioConfigEntry& audioConfig, bool additively = true,
                                  int variation = AnyVariation) = 0;
  // Plays the handle's sound again, with a new handle.
  virtual KvAudioHandle PlaySound(const KvAudioHandle& handle, bool additively = true,
                                  int variation = AnyVariation) = 0;
  virtual KvAudioHandle Play3DSound(std::string_view name, Vector3 position, bool additively = true,
                                    int variation = AnyVariation) = 0;
  virtual KvAudioHandle Play3DSound(const KvAudioConfigEntry& audioConfig, Vector3 position, bool additively = true,
                                    int variation = AnyVariation) = 0;

  virtual void PauseSound(const KvAudioHandle& handle) = 0;
  virtual void ResumeSound(const KvAudioHandle& handle) = 0;
  virtual void StopSound(const KvAudioHandle& handle) = 0;

  virtual void PauseAllSounds(std::string_view name) = 0;
  virtual void ResumeAllSounds(std::string_view name) = 0;
  virtual void StopAllSounds(std::string_view name) = 0;
  virtual bool IsSoundPlaying(std::string_view name) const = 0;  // true for a paused sound too

  // Sets a parameter of the mixer: "Volume", in decibels; 0 is full, -80 silent.
  virtual void SetMixerFloat(std::string_view key, float value) = 0;
  virtual void TransitionToSnapshot(std::string_view snapshotName, float seconds) = 0;

  // Adds sounds to those of assets/KvAudio/. A name that is already known keeps its entry.
  virtual void AddCustomConfig(const KvAudioConfig& config) = 0;
  virtual void RemoveCustomConfig(const KvAudioConfig& config) = 0;
  virtual void RemoveAudioConfigEntry(std::string_view soundName) = 0;
  virtual void RemoveAllConfigs() = 0;

  // Creates audio sources ahead of time, until this many are idle.
  virtual void Prewarm(int amount) = 0;
};

}  // namespace KvKit
