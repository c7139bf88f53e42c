#pragma once

#include <memory>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/core/Component.h"

namespace Engine {

// Plays one clip at a time. Its fields count from the next Play on.
//
// What a source says is what the game's own clock says: with or without a device, in the background and without focus,
// a sound plays for its length, and one that loops until it is stopped. It stops with its object's activity.
class AudioSource : public Component {
 public:
  AudioClipPtr Clip;
  const AudioGroup* Group = nullptr;
  bool Loop = false;
  float Pitch = 1;
  float Volume = 1;
  float SpatialBlend = 0;  // 1: its place matters. The listener is everywhere, so it is heard all the same.

  // From the beginning, or on from where it was paused.
  void Play();
  void Pause();
  void Stop();
  bool IsPlaying() const;

  void Disabled() override { Stop(); }

 private:
  double PlayedSeconds() const;  // seconds of the clip

  std::shared_ptr<AudioVoice> voice;
  double playedBefore = 0;
  double playsSince = 0;
  bool isPaused = false;
};

}  // namespace Engine
