#pragma once

#include <atomic>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <thread>
#include <vector>

#include "engine/audio/SoundRecipe.h"

namespace Engine {

// A sound that sources play. Its length is known at once; its samples are made when it is first heard, beside the game.
class AudioClip {
 public:
  static constexpr int SamplesPerSecond = 44100;

  AudioClip(std::string name, SoundRecipe itsRecipe) : Name(std::move(name)), recipe(std::move(itsRecipe)) {}

  const std::string Name;
  double Length() const { return recipe.length; }
  bool Loops() const { return recipe.loops; }

  // Has the samples made, unless that has begun already.
  void Prepare();
  // One channel; nothing until they are there. Safe on every thread.
  const std::vector<float>* Samples() const { return isReady.load(std::memory_order_acquire) ? &samples : nullptr; }

 private:
  const SoundRecipe recipe;
  std::vector<float> samples;
  std::atomic<bool> isReady = false;
  std::jthread maker;
};

using AudioClipPtr = std::shared_ptr<AudioClip>;

// The game's sounds by name: all recipes of all texts below assets/Audio/Sounds/.
class AudioClips {
 public:
  static constexpr bool IsSystem = true;

  AudioClips();

  AudioClipPtr Find(std::string_view name) const;  // none: there is no such sound
  const std::map<std::string, AudioClipPtr, std::less<>>& All() const { return clips; }

 private:
  std::map<std::string, AudioClipPtr, std::less<>> clips;
};

}  // namespace Engine
