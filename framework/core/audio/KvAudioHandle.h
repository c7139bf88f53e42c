#pragma once

#include <memory>
#include <string>
#include <utility>

#include "engine/core/Event.h"
#include "framework/KvKit.h"

namespace KvKit {

enum class AudioState { Playing = 0, Paused = 1, Stopped = 2 };

// Pauses, resumes and stops a sound that was started. Copies of a handle refer to the same sound. A stopped sound never
// plays again; stopping or pausing it logs a warning.
//
//   KvAudioHandle truck = KvApp::Audio().PlaySound("sfx_haul_truck_loop");
//   truck.OnStop().Listen(*this, [this] { Leave(); });
//   truck.Stop();
class KvAudioHandle {
 public:
  // The invalid handle, which a refused sound returns. Its state is Stopped.
  KvAudioHandle() : KvAudioHandle("Invalid handle", false) {}

  const std::string& Name() const { return sound->name; }
  bool IsLoop() const { return sound->isLoop; }
  AudioState State() const { return sound->state; }
  bool IsPlaying() const { return State() == AudioState::Playing; }
  bool IsPaused() const { return State() == AudioState::Paused; }
  bool IsStopped() const { return State() == AudioState::Stopped; }

  void Pause() const;
  void Resume() const;
  void Stop() const;

  Event<>& OnPause() const { return sound->paused; }
  Event<>& OnResume() const { return sound->resumed; }
  Event<>& OnStop() const { return sound->stopped; }  // also when it has played to its end

  bool operator==(const KvAudioHandle&) const = default;

 private:
  friend class KvAudio;
  KvAudioHandle(std::string name, bool isLoop) : sound(std::make_shared<Sound>(std::move(name), isLoop)) {}

  struct Sound {
    Sound(std::string itsName, bool loops) : name(std::move(itsName)), isLoop(loops) {}
    const std::string name;
    const bool isLoop;
    AudioState state = AudioState::Stopped;
    Event<> paused;
    Event<> resumed;
    Event<> stopped;
  };
  std::shared_ptr<Sound> sound;
};

}  // namespace KvKit
