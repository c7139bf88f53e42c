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

// A sound for an AudioSource. Its length is known at once; a worker thread renders its samples when it first plays.
class AudioClip {
 public:
  static constexpr int SamplesPerSecond = 44100;

  AudioClip(std::string name, SoundRecipe soundRecipe) : Name(std::move(name)), recipe(std::move(soundRecipe)) {}

  const std::string Name;
  double Length() const { return recipe.length; }
  bool Loops() const { return recipe.loops; }

  // Starts rendering the samples, unless that has already started.
  void Prepare();
  // The mono samples, or null until they are rendered. Thread-safe.
  const std::vector<float>* Samples() const { return isReady.load(std::memory_order_acquire) ? &samples : nullptr; }

 private:
  const SoundRecipe recipe;
  std::vector<float> samples;
  std::atomic<bool> isReady = false;
  std::jthread worker;
};

using AudioClipPtr = std::shared_ptr<AudioClip>;

// The game's sounds by name: the recipes in all files below assets/Audio/Sounds/.
class AudioClips {
 public:
  static constexpr bool IsSystem = true;

  AudioClips();

  AudioClipPtr Find(std::string_view name) const;  // null for an unknown name
  const std::map<std::string, AudioClipPtr, std::less<>>& All() const { return clips; }

 private:
  std::map<std::string, AudioClipPtr, std::less<>> clips;
};

}  // namespace Engine
