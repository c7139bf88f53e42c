#pragma once

#include <boost/describe/class.hpp>
#include <memory>
#include <mutex>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/core/Event.h"

namespace Engine {

// Volumes are in decibels: 0 as recorded, -80 silent.
struct AudioGroup {
  std::string name;
  std::string parent;  // empty for a top-level group
  float volume = 0;
};
BOOST_DESCRIBE_STRUCT(AudioGroup, (), (name, parent, volume))

struct AudioSnapshot {
  std::string name;
  std::vector<std::pair<std::string, float>> volumes;  // by group; added to the group's own volume
};
BOOST_DESCRIBE_STRUCT(AudioSnapshot, (), (name, volumes))

// A volume that the game sets by name. It is added to the group's own volume.
struct AudioParameter {
  std::string name;
  std::string group;
};
BOOST_DESCRIBE_STRUCT(AudioParameter, (), (name, group))

struct AudioMixerData {
  std::vector<AudioGroup> groups;
  std::vector<AudioSnapshot> snapshots;  // the first one is active at the start
  std::vector<AudioParameter> parameters;
};
BOOST_DESCRIBE_STRUCT(AudioMixerData, (), (groups, snapshots, parameters))

// One playing sound, started by an AudioSource.
struct AudioVoice {
  AudioClipPtr clip;
  const AudioGroup* group = nullptr;  // null: no group changes its volume
  float volume = 1;
  float pitch = 1;
  bool loops = false;
  bool isPaused = false;
  bool isStopped = false;

  // Written by the audio thread:
  double position = 0;
  float gain = -1;  // of the last sample; negative before the first
  bool isFinished = false;
};

// Mixes the voices of all AudioSources into the buffers of the audio device. Without a device the game runs in silence,
// and no clip is rendered.
class AudioMixer {
 public:
  static constexpr bool IsSystem = true;

  AudioMixer();  // reads assets/Audio/Mixer.json
  explicit AudioMixer(AudioMixerData mixerData);

  const AudioGroup* FindGroup(std::string_view name) const;
  const AudioSnapshot* FindSnapshot(std::string_view name) const;

  // Fades to the snapshot's volumes over this many seconds.
  void TransitionTo(const AudioSnapshot& snapshot, double seconds);

  // Exposed parameters, such as "Volume". An unknown name returns false or nullopt.
  bool SetFloat(std::string_view name, float decibels);
  std::optional<float> GetFloat(std::string_view name) const;

  // Makes transitions follow real time instead of game time, which can be paused.
  void SetUnscaledTime(bool unscaled) { isUnscaled = unscaled; }

  // The group's linear gain, including that of its parents: 1 as recorded, 0 silent.
  float Gain(const AudioGroup* group) const { return group ? gains[IndexOf(*group)] : 1; }

  // Adds a voice. From then on, modify it only through Change, which locks out the audio thread.
  void Play(std::shared_ptr<AudioVoice> voice);
  template <class Changes>
  void Change(AudioVoice& voice, Changes changes) {
    std::lock_guard lock(mutex);
    changes(voice);
  }

  // Writes the next interleaved stereo samples, at AudioClip::SamplesPerSecond. The device calls it on the audio
  // thread: look the mixer up on the main thread first, and close the device before the Runtime is destroyed.
  void Fill(std::span<float> leftAndRight);

 private:
  // A group's volume offsets in decibels. A transition moves the snapshot's offset from `from` to `to`.
  struct Volume {
    float exposed = 0;
    float from = 0;
    float to = 0;
  };

  size_t IndexOf(const AudioGroup& group) const { return static_cast<size_t>(&group - data.groups.data()); }
  void Step();
  void UpdateGains();
  void Mix(AudioVoice& voice, std::span<float> leftAndRight) const;

  AudioMixerData data;
  std::vector<Volume> volumes;  // by group
  double transitionTime = 0;    // remaining
  double transitionLength = 0;
  bool isUnscaled = false;
  Subscription frameSubscription;

  std::mutex mutex;          // guards what the audio thread reads: the voices and the gains
  std::vector<float> gains;  // by group
  std::vector<std::shared_ptr<AudioVoice>> voices;
  bool hasDevice = false;
  bool isHeld = false;  // with the game: see Clock::Hold
};

}  // namespace Engine
