/*
 * Controls one voice in the mixer and works out from real time whether it still plays, without
 * reading the position that the audio thread writes.
 */
#include "engine/audio/AudioSource.h"

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"

namespace Engine {

void AudioSource::Play() {
  if (isPaused) {
    isPaused = false;
    System<AudioMixer>().Change(*voice, [](AudioVoice& sound) { sound.isPaused = false; });
  } else {
    Stop();
    if (!Clip) return;
    voice = std::make_shared<AudioVoice>(Clip, Group, Volume, Pitch, Loop);
    playedBefore = 0;
    System<AudioMixer>().Play(voice);
  }
  // Resuming keeps playedBefore, so the count continues from the pause.
  playsSince = System<Clock>().RealTime();
}

void AudioSource::Pause() {
  if (!IsPlaying()) return;
  playedBefore = PlayedSeconds();
  isPaused = true;
  System<AudioMixer>().Change(*voice, [](AudioVoice& sound) { sound.isPaused = true; });
}

void AudioSource::Stop() {
  // A sound that has reached its end isn't cut off, because the device may lag a little.
  if (isPaused || IsPlaying()) System<AudioMixer>().Change(*voice, [](AudioVoice& sound) { sound.isStopped = true; });
  // The mixer holds its own reference, so the voice can still fade out.
  voice = nullptr;
  isPaused = false;
}

bool AudioSource::IsPlaying() const {
  return voice && !isPaused && (voice->loops || PlayedSeconds() < voice->clip->Length());
}

double AudioSource::PlayedSeconds() const {
  // At pitch 2, 3 real seconds play 6 seconds of the clip.
  return playedBefore + (System<Clock>().RealTime() - playsSince) * static_cast<double>(voice->pitch);
}

}  // namespace Engine
