#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/Object.h"
#include "engine/motion/Motions.h"

namespace Engine {

class Timeline;

// The behaviour of one clip of a timeline. A new clip is created each time the timeline is built, and its listeners and
// tasks are cancelled when it is destroyed. The timeline calls these hooks, in this order:
//   Created         the timeline is being built; clips are created in the order in which they were added
//   GraphStarted    all clips exist, and the timeline starts to play
//   Entered         each time playback enters the clip
//   Left            playback leaves the clip, or the timeline stops inside it
//   GraphStopped    the timeline has stopped
//   Destroyed       once
class TimelineClip : public Owner {
 public:
  virtual ~TimelineClip() = default;

  virtual void Created() {}
  virtual void GraphStarted() {}
  virtual void Entered() {}
  virtual void Left() {}
  virtual void GraphStopped() {}
  virtual void Destroyed() {}

  Timeline& GetTimeline() const { return *timeline; }

 private:
  friend class Timeline;
  Timeline* timeline = nullptr;
};

// Plays clips along a time axis. The function that builds the scene adds each clip with its start, length and settings.
//
//   auto& intro = object.Add<Timeline>();
//   intro.Add<WaitForTap>(1.5, 0.1, WaitForTap::Settings{.ShowArrow = true});
//   intro.Mark(4, [view] { if (view) view->ShowTitle(); });
//   intro.Play();
//   co_await Until([&] { return intro.IsDone(); });
//
// - Clips may overlap. A long frame skips none: all that it passes are entered and left in the order of their times. At
//   the same instant, clips are left before others are entered, each in the order in which they were added.
// - Speed 0 freezes the timeline inside its current clips. If a clip sets it in Entered, the time stops exactly at that
//   clip's start, however long the frame was.
// - SetTime seeks. At the next step, playback leaves the clips that don't contain the new time and enters those that
//   do. Clips and marks in between are skipped.
// - At its end, the timeline has left all clips and IsDone is true. The clips exist until Stop.
class Timeline : public Component, private Moving {
 public:
  // Copies of the settings are passed to the clip's constructor each time the timeline is built.
  template <std::derived_from<TimelineClip> Clip, class... Settings>
  void Add(double start, double seconds, Settings... settings) {
    Add(start, seconds, [=]() -> std::unique_ptr<TimelineClip> { return std::make_unique<Clip>(settings...); });
  }
  // Calls the function whenever playback passes the time.
  void Mark(double time, std::function<void()> call);

  // Builds the clips and plays from the current time. Restarts a timeline that is done; does nothing while it plays.
  void Play();
  // Destroys all clips and rewinds.
  void Stop();

  double Speed() const { return speed; }
  void SetSpeed(double factor) { speed = factor; }  // reset to 1 whenever the timeline is built
  double Time() const { return time; }
  void SetTime(double seconds);
  double Length() const { return length; }
  // By default, the timeline ends with its last clip.
  void SetLength(double seconds) { length = seconds; }

  bool IsDone() const;

  bool PlaysOnStart = false;

  void Started() override;
  void Enabled() override;
  void Disabled() override { Unlink(); }
  void Destroyed() override { Stop(); }

 private:
  using Make = std::function<std::unique_ptr<TimelineClip>()>;
  struct Entry {
    double start;
    double length;
    Make make;
  };
  enum class Phase { Ahead, In, JumpedOut, Behind };
  struct Playing {
    std::unique_ptr<TimelineClip> clip;
    double start;
    double end;
    Phase phase;

    Phase PhaseAt(double moment) const;
  };
  using Hook = void (TimelineClip::*)();

  void Add(double start, double seconds, Make make);
  void Step(double seconds) override;
  Playing* NextDue(double until);
  void Pass(Playing& playing);
  void CallAll(Hook hook);
  static void Call(TimelineClip& clip, Hook hook);

  std::vector<Entry> table;
  std::vector<Playing> clips;
  std::vector<Playing> ended;  // kept until none of their functions can still be on the stack
  double length = 0;
  double time = 0;
  double speed = 1;
  bool isBuilt = false;
  bool hasJumped = false;
  int builds = 0;
};

}  // namespace Engine
