#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/AudioSource.h"
#include "engine/data/Random.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/ui/KvObjectPool.h"

namespace KvKit {

// The sounds of the game. Each recipe below assets/Audio/Sounds/ is a sound of the same name, which plays as an effect;
// the files in assets/KvAudio/ configure the sounds that need other settings.
class KvAudio final : public IAudioManager, public IKvAppComponent {
 public:
  KvAudio();

  void Initialize() override;
  void Shutdown() override;
  bool Initialized() const override { return initialized; }

  KvAudioHandle PlaySound(std::string_view name, bool additively, int variation) override;
  KvAudioHandle PlaySound(const KvAudioConfigEntry& audioConfig, bool additively, int variation) override;
  KvAudioHandle PlaySound(const KvAudioHandle& handle, bool additively, int variation) override;
  KvAudioHandle Play3DSound(std::string_view name, Vector3 position, bool additively, int variation) override;
  KvAudioHandle Play3DSound(const KvAudioConfigEntry& audioConfig, Vector3 position, bool additively,
                            int variation) override;

  void PauseSound(const KvAudioHandle& handle) override;
  void ResumeSound(const KvAudioHandle& handle) override;
  void StopSound(const KvAudioHandle& handle) override;

  void PauseAllSounds(std::string_view name) override;
  void ResumeAllSounds(std::string_view name) override;
  void StopAllSounds(std::string_view name) override;
  bool IsSoundPlaying(std::string_view name) const override;

  void SetMixerFloat(std::string_view key, float value) override;
  void TransitionToSnapshot(std::string_view snapshotName, float seconds) override;

  void AddCustomConfig(const KvAudioConfig& custom) override;
  void RemoveCustomConfig(const KvAudioConfig& custom) override;
  void RemoveAudioConfigEntry(std::string_view soundName) override;
  void RemoveAllConfigs() override;

  void Prewarm(int amount) override { players.Prewarm(amount); }

 private:
  struct ActiveSound {
    KvAudioHandle handle;
    Ref<AudioSource> player;
  };
  using Position = std::optional<Vector3>;

  void ReadConfig();
  KvAudioHandle PlayByName(std::string_view name, const Position& position, bool additively, int variation);
  KvAudioHandle Play(const KvAudioConfigEntry& entry, const Position& position, bool additively, int variation);
  bool CanPlaySound(const KvAudioConfigEntry& entry, bool additively) const;
  AudioClipPtr ChooseClip(const KvAudioConfigEntry& entry, int variation);
  float RandomIn(const FloatRange& range);

  // The source of a playing or paused sound. For any other handle it logs a warning and returns null.
  AudioSource* PlayerOf(const KvAudioHandle& handle) const;
  std::vector<KvAudioHandle> ActiveHandles(std::string_view name) const;
  void End(const KvAudioHandle& handle);
  void EndFinished();

  AudioMixer& mixer;
  std::map<std::string, KvAudioConfigEntry, std::less<>> config;
  std::vector<ActiveSound> sounds;                        // playing or paused, in the order of their start
  std::map<std::string, double, std::less<>> lastStarts;  // game time, of sounds with a cooldown
  KvObjectPool players;
  Random random;
  Subscription frameSubscription;
  bool initialized = false;
};

}  // namespace KvKit
