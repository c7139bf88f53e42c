#pragma once

#include <memory>

#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioMixer.h"
#include "engine/core/Component.h"

namespace Engine {

// Plays one clip at a time. A change to a field takes effect at the next Play.
//
// The playback state follows real time, not the audio device: with or without a device or focus, a sound plays for its
// length, and a loop until it is stopped. Disabling the component stops the sound.
class AudioSource : public Component {
 public:
  AudioClipPtr Clip;
  const AudioGroup* Group = nullptr;
  bool Loop = false;
  float Pitch = 1;
  float Volume = 1;
  float SpatialBlend = 0;  // 1: a 3D sound. The mixer ignores positions, so it sounds the same.

  // Starts the clip from the beginning, or resumes it when it is paused.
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
