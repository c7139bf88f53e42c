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
  std::string parent;  // none: it goes straight to the speaker
  float volume = 0;
};
BOOST_DESCRIBE_STRUCT(AudioGroup, (), (name, parent, volume))

struct AudioSnapshot {
  std::string name;
  std::vector<std::pair<std::string, float>> volumes;  // of groups, in addition to their own
};
BOOST_DESCRIBE_STRUCT(AudioSnapshot, (), (name, volumes))

// A parameter that the game sets by name: the volume of a group, in addition to its own.
struct AudioParameter {
  std::string name;
  std::string group;
};
BOOST_DESCRIBE_STRUCT(AudioParameter, (), (name, group))

struct AudioMixerData {
  std::vector<AudioGroup> groups;
  std::vector<AudioSnapshot> snapshots;  // the first one holds at the start
  std::vector<AudioParameter> parameters;
};
BOOST_DESCRIBE_STRUCT(AudioMixerData, (), (groups, snapshots, parameters))

// One sound on its way to the speaker, as an AudioSource has started it.
struct AudioVoice {
  AudioClipPtr clip;
  const AudioGroup* group = nullptr;  // none: straight to the speaker
  float volume = 1;
  float pitch = 1;
  bool loops = false;
  bool isPaused = false;
  bool isStopped = false;

  // The mixing thread's own:
  double position = 0;
  float loudness = -1;  // of the last sample; below 0 before the first
  bool isOver = false;
};

// Mixes what the sources play. A device fills its buffers from here; without one the game plays on in silence, and no
// sound is ever made.
class AudioMixer {
 public:
  static constexpr bool IsSystem = true;

  AudioMixer();  // as assets/Audio/Mixer.json describes it
  explicit AudioMixer(AudioMixerData described);

  const std::vector<AudioGroup>& Groups() const { return data.groups; }
  const AudioGroup* FindGroup(std::string_view name) const;
  const std::vector<AudioSnapshot>& Snapshots() const { return data.snapshots; }
  const AudioSnapshot* FindSnapshot(std::string_view name) const;

  // Goes over to the snapshot's volumes within so many seconds.
  void TransitionTo(const AudioSnapshot& snapshot, double seconds);

  // Exposed parameters, such as "Volume". False, or nothing, when there is none of that name.
  bool SetFloat(std::string_view name, float decibels);
  std::optional<float> GetFloat(std::string_view name) const;

  // Whether transitions follow game time, and stand still with it, or real time.
  void SetUnscaledTime(bool unscaled) { isUnscaled = unscaled; }

  // How loud the group is heard, with all above it: 1 as recorded, 0 silent.
  float Loudness(const AudioGroup* group) const { return group ? loudness[IndexOf(*group)] : 1; }

  // Adds a sound; the source changes the voice through Change.
  void Play(std::shared_ptr<AudioVoice> voice);
  template <class Changes>
  void Change(AudioVoice& voice, Changes changes) {
    std::lock_guard lock(mutex);
    changes(voice);
  }

  // Writes the next samples, left and right in turn, AudioClip::SamplesPerSecond of each. Called by the device, on its
  // own thread: take the mixer's address on the main thread first, and close the device before the game ends.
  void Fill(std::span<float> leftAndRight);

 private:
  // Of one group, in decibels; what snapshots say goes from one value to the other.
  struct Volume {
    float exposed = 0;
    float from = 0;
    float to = 0;
  };

  size_t IndexOf(const AudioGroup& group) const { return static_cast<size_t>(&group - data.groups.data()); }
  void Step();
  void UpdateLoudness();
  void Mix(AudioVoice& voice, std::span<float> leftAndRight) const;

  AudioMixerData data;
  std::vector<Volume> volumes;  // by group
  double transitionTime = 0;    // that is left
  double transitionLength = 0;
  bool isUnscaled = false;
  Subscription stepping;

  std::mutex mutex;             // guards what the device's thread sees: the voices and the loudness of the groups
  std::vector<float> loudness;  // by group
  std::vector<std::shared_ptr<AudioVoice>> voices;
  bool hasDevice = false;
};

}  // namespace Engine
