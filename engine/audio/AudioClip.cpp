/*
 * Builds the table of clips from JSON recipes and renders each clip's samples at most once, on a
 * worker thread. The release store to isReady publishes the finished samples to the acquire load
 * in Samples.
 */
#include "engine/audio/AudioClip.h"

#include "engine/assets/Assets.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"

namespace Engine {

void AudioClip::Prepare() {
  // A worker that has finished stays joinable, so later calls do nothing.
  if (worker.joinable()) return;
  worker = std::jthread([this] {
    samples = Render(recipe, SamplesPerSecond);
    isReady.store(true, std::memory_order_release);
  });
}

AudioClips::AudioClips() {
  const Assets& assets = System<Assets>();
  // A later file replaces clips of the same name.
  for (const std::string& path : assets.TextsIn("Audio/Sounds")) try {
      for (auto& [name, recipe] : FromJson<std::map<std::string, SoundRecipe>>(assets.ReadText(path).value_or("{}")))
        clips[name] = std::make_shared<AudioClip>(name, std::move(recipe));
    } catch (const JsonError& error) {
      LogError("The sounds of " + path + " can't be read: " + error.what());
    }
}

AudioClipPtr AudioClips::Find(std::string_view name) const {
  const auto found = clips.find(name);
  return found == clips.end() ? nullptr : found->second;
}

}  // namespace Engine
