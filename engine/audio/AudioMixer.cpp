/*
 * Turns group volumes, exposed parameters and snapshot transitions into one linear gain per group,
 * and mixes the voices with those gains. The main thread changes the volumes and recalculates the
 * gains; Step advances a transition and drops voices that are done. The audio thread enters
 * through Fill. The mutex guards what both threads use, while the volumes and transition times
 * belong to the main thread alone.
 */
#include "engine/audio/AudioMixer.h"

#include <algorithm>
#include <cmath>

#include "engine/assets/Assets.h"
#include "engine/core/Clock.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"

namespace Engine {

namespace {

// The result points into the vector. Voices keep such pointers to groups, so the groups must not
// move after construction.
template <class Entry>
const Entry* Find(const std::vector<Entry>& entries, std::string_view name) {
  const auto found = std::ranges::find(entries, name, &Entry::name);
  return found == entries.end() ? nullptr : &*found;
}

// -20 decibels give 0.1. From -80 down the gain is exactly 0.
float FromDecibels(float decibels) { return decibels <= -80 ? 0 : std::pow(10.f, decibels / 20); }

// A soft limiter: many sounds at once would otherwise clip.
float Limited(float sample) {
  const float knee = 0.7f;
  const float loud = std::abs(sample);
  if (loud <= knee) return sample;
  // The curve leaves the knee with a slope of 1, so there is no corner, and approaches 1: a sample
  // of 1.0 becomes about 0.93.
  return std::copysign(knee + (1 - knee) * std::tanh((loud - knee) / (1 - knee)), sample);
}

}  // namespace

AudioMixer::AudioMixer()
    : AudioMixer(FromJson<AudioMixerData>(System<Assets>().ReadText("Audio/Mixer").value_or("{}"))) {}

AudioMixer::AudioMixer(AudioMixerData mixerData)
    : data(std::move(mixerData)), volumes(data.groups.size()), gains(data.groups.size()) {
  frameSubscription = System<Loop>().Moving.Listen([this] { Step(); });
  if (data.snapshots.empty())
    UpdateGains();
  else
    TransitionTo(data.snapshots.front(), 0);
}

const AudioGroup* AudioMixer::FindGroup(std::string_view name) const { return Find(data.groups, name); }
const AudioSnapshot* AudioMixer::FindSnapshot(std::string_view name) const { return Find(data.snapshots, name); }

// The offset reached so far becomes the new start, so interrupting a transition causes no jump.
// Halfway from 0 to -20 decibels, the new one starts at -10. Groups that the snapshot doesn't name
// move to 0.
void AudioMixer::TransitionTo(const AudioSnapshot& snapshot, double seconds) {
  const double left = transitionLength > 0 ? transitionTime / transitionLength : 0;
  for (Volume& volume : volumes) {
    volume.from = std::lerp(volume.to, volume.from, static_cast<float>(left));
    volume.to = 0;
  }
  for (auto& [name, decibels] : snapshot.volumes)
    if (const AudioGroup* group = FindGroup(name)) volumes[IndexOf(*group)].to = decibels;
  // Must follow the loop above, which needs the share left of the old transition. With a length of
  // 0 the new offsets apply at once.
  transitionTime = transitionLength = std::max(0.0, seconds);
  UpdateGains();
}

bool AudioMixer::SetFloat(std::string_view name, float decibels) {
  const AudioParameter* parameter = Find(data.parameters, name);
  const AudioGroup* group = parameter ? FindGroup(parameter->group) : nullptr;
  if (!group) return false;
  // The value is stored by group, so two parameters of one group share it.
  volumes[IndexOf(*group)].exposed = decibels;
  UpdateGains();
  return true;
}

std::optional<float> AudioMixer::GetFloat(std::string_view name) const {
  const AudioParameter* parameter = Find(data.parameters, name);
  const AudioGroup* group = parameter ? FindGroup(parameter->group) : nullptr;
  if (!group) return {};
  return volumes[IndexOf(*group)].exposed;
}

// Offsets within a group add up in decibels, and the linear gains of a group and its parents are
// multiplied: -10 decibels below a parent at -10 give 0.1. A silent parent therefore silences
// everything below it.
void AudioMixer::UpdateGains() {
  const auto left = static_cast<float>(transitionLength > 0 ? transitionTime / transitionLength : 0);
  const auto own = [&](const AudioGroup& group) {
    const Volume& volume = volumes[IndexOf(group)];
    return FromDecibels(group.volume + volume.exposed + std::lerp(volume.to, volume.from, left));
  };
  std::lock_guard lock(mutex);
  for (size_t i = 0; i < gains.size(); ++i) {
    gains[i] = own(data.groups[i]);
    const AudioGroup* above = FindGroup(data.groups[i].parent);
    // The depth limit ends the loop when the groups form a cycle.
    for (size_t depth = 0; above && depth < gains.size(); ++depth) {
      gains[i] *= own(*above);
      above = FindGroup(above->parent);
    }
  }
}

void AudioMixer::Play(std::shared_ptr<AudioVoice> voice) {
  std::lock_guard lock(mutex);
  if (hasDevice) voice->clip->Prepare();
  voices.push_back(std::move(voice));
}

void AudioMixer::Step() {
  const Clock& clock = System<Clock>();
  if (transitionTime > 0) {
    transitionTime = std::max(0.0, transitionTime - (isUnscaled ? clock.RealDelta() : clock.Delta()));
    UpdateGains();
  }
  std::lock_guard lock(mutex);
  // Copied under the lock for Mix, which runs on the audio thread.
  isHeld = clock.IsHeld();
  std::erase_if(voices, [this](const std::shared_ptr<AudioVoice>& voice) {
    // A use count of 1 means that only the mixer still holds the voice. With a device, a stopped
    // voice stays until Mix has faded it out and marked it finished.
    const bool isForgotten = voice->isStopped || voice.use_count() == 1;
    return voice->isFinished || (!hasDevice && isForgotten);
  });
  // The device may have been opened after the music started.
  if (hasDevice)
    for (auto& voice : voices) voice->clip->Prepare();
}

void AudioMixer::Fill(std::span<float> leftAndRight) {
  std::ranges::fill(leftAndRight, 0.f);
  std::lock_guard lock(mutex);
  // Tells the main thread that samples are needed; the next Step starts rendering the clips of
  // waiting voices.
  hasDevice = true;
  for (auto& voice : voices) Mix(*voice, leftAndRight);
  for (float& sample : leftAndRight) sample = Limited(sample);
}

void AudioMixer::Mix(AudioVoice& voice, std::span<float> leftAndRight) const {
  // Until the samples are ready the position stands still, so a late clip still starts at its
  // beginning.
  const std::vector<float>* samples = voice.clip->Samples();
  if (!samples || samples->empty() || voice.isFinished) return;

  // A change of gain is spread over one buffer, because a jump is audible as a click.
  const bool isSilent = isHeld || voice.isPaused || voice.isStopped;
  const float target = isSilent ? 0 : voice.volume * Gain(voice.group);
  if (voice.gain < 0) voice.gain = voice.loops ? 0 : target;  // a loop's first sample may be loud
  // The fade-out is complete. A stopped voice is finished, while a paused or held one keeps its
  // position.
  if (isSilent && voice.gain == 0) {
    voice.isFinished = voice.isStopped;
    return;
  }
  const float change = (target - voice.gain) / static_cast<float>(leftAndRight.size() / 2);
  const auto length = static_cast<double>(samples->size());
  for (size_t i = 0; i + 1 < leftAndRight.size(); i += 2) {
    if (voice.position >= length) {
      if (!voice.loops) break;
      // Keeps the fraction beyond the end, so the loop stays in time: 1000.5 in 1000 samples
      // becomes 0.5.
      voice.position = std::fmod(voice.position, length);
    }
    const auto index = static_cast<size_t>(voice.position);
    // At the last sample a loop blends into its first one; other sounds repeat the last.
    const size_t following = index + 1 < samples->size() ? index + 1 : voice.loops ? 0 : index;
    const auto part = static_cast<float>(voice.position - static_cast<double>(index));
    const float sample = voice.gain * std::lerp((*samples)[index], (*samples)[following], part);
    leftAndRight[i] += sample;
    leftAndRight[i + 1] += sample;
    voice.gain += change;
    // The position counts samples: a pitch of 1.5 reads at 0, 1.5 and 3, blending neighbours in
    // between.
    voice.position += voice.pitch;
  }
  // Removes the rounding error of the added steps, so that a faded voice compares equal to 0 in
  // the next buffer.
  voice.gain = target;
  voice.isFinished = !voice.loops && voice.position >= length;
}

}  // namespace Engine
