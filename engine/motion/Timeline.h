#pragma once

#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/Object.h"
#include "engine/motion/Motions.h"

namespace Engine {

class Timeline;

// What happens during one clip of a timeline. A clip is made anew each time the timeline is built, and what it has
// taken out in the world (listeners, tasks) ends with it. The timeline calls, in this order:
//   Created         the timeline is being built, in the order of the table
//   GraphStarted    all clips are there, the timeline begins to play
//   Entered         playback enters the clip: again each time it does
//   Left            playback leaves it, or the timeline stops while it is in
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

// Plays a sequence of clips. The function that builds the scene fills in the table: start, length, settings.
//
//   auto& intro = object.Add<Timeline>();
//   intro.Add<WaitForTap>(1.5, 0.1, WaitForTap::Settings{.ShowArrow = true});
//   intro.Mark(4, [view] { if (view) view->OnTruckArrive(); });
//   intro.Play();
//   co_await Until([&] { return intro.IsDone(); });
//
// - Clips may overlap. Those that playback reaches in one long frame are all entered and left, in the order of their
//   times; at one moment it first leaves and then enters, in the order of the table.
// - Speed 0 freezes the timeline: it stays in its clips. A clip that does so on entering stops the time at its start,
//   however long the frame was.
// - Setting the time jumps. At the next step playback leaves the clips that don't hold the new time and enters those
//   that do; what lies between is neither entered nor marked.
// - At its end the timeline has left its clips and is done; it stays built until it is stopped.
class Timeline : public Component, private Moving {
 public:
  // The clip's settings are copied into each clip that is made.
  template <std::derived_from<TimelineClip> Clip, class... Settings>
  void Add(double start, double seconds, Settings... settings) {
    Add(start, seconds, [=]() -> std::unique_ptr<TimelineClip> { return std::make_unique<Clip>(settings...); });
  }
  // Calls the function whenever playback passes the time.
  void Mark(double time, std::function<void()> call);

  // Builds the clips and plays from the current time; one that is done begins anew, one that plays is left alone.
  void Play();
  // Ends all clips and goes back to the beginning.
  void Stop();

  double Speed() const { return speed; }
  void SetSpeed(double factor) { speed = factor; }  // 1 again whenever it is built
  double Time() const { return time; }
  void SetTime(double seconds);
  double Length() const { return length; }
  // The last clip ends it, unless it is to be longer.
  void SetLength(double seconds) { length = seconds; }

  bool IsBuilt() const { return isBuilt; }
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
  std::vector<Playing> ended;  // until nothing of them can be running any more
  double length = 0;
  double time = 0;
  double speed = 1;
  bool isBuilt = false;
  bool hasJumped = false;
  int builds = 0;
};

}  // namespace Engine
