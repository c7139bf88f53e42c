/*
 * Plays a table of timed clips. Play builds fresh clips from the table and lists the timeline in
 * Motions; Step then asks NextDue for the earliest crossing within the frame, and Pass moves the
 * time there and calls the hook, until nothing more is due. Hooks may seek, stop or rebuild the
 * timeline, so phases change before a hook runs, and `builds` tells a running loop that its clips
 * have been replaced.
 */
#include "engine/motion/Timeline.h"

#include <algorithm>
#include <limits>

#include "engine/core/Console.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"

namespace Engine {

namespace {

class Marker final : public TimelineClip {
 public:
  explicit Marker(std::function<void()> passed) : call(std::move(passed)) {}
  void Entered() override { call(); }

 private:
  std::function<void()> call;
};

}  // namespace

void Timeline::Add(double start, double seconds, Make make) {
  table.push_back({start, seconds, std::move(make)});
  length = std::max(length, start + seconds);
}

void Timeline::Mark(double moment, std::function<void()> call) { Add<Marker>(moment, 0, std::move(call)); }

void Timeline::Started() {
  if (PlaysOnStart) Play();
}

void Timeline::Enabled() {
  Motions& motions = System<Motions>();
  if (isBuilt) motions.Start(*this, motions.timelines);
}

void Timeline::Play() {
  if (isBuilt && !IsDone()) return;
  if (isBuilt) Stop();

  for (const Entry& entry : table) {
    Playing& playing = clips.emplace_back(entry.make(), entry.start, entry.start + entry.length, Phase::Ahead);
    // A clip that contains the time also counts as Ahead, so the next step enters it.
    playing.phase = playing.PhaseAt(time);
    playing.clip->timeline = this;
  }
  isBuilt = true;
  speed = 1;
  ++builds;
  CallAll(&TimelineClip::Created);
  CallAll(&TimelineClip::GraphStarted);
  if (IsActive()) Enabled();
}

void Timeline::Stop() {
  if (std::exchange(isBuilt, false)) {
    Unlink();
    // Taken out before the hooks run, so a hook that calls Stop again finds nothing to stop.
    std::vector<Playing> stopped = std::exchange(clips, {});
    for (Playing& playing : stopped)
      if (playing.phase == Phase::In || playing.phase == Phase::JumpedOut) Call(*playing.clip, &TimelineClip::Left);
    for (Playing& playing : stopped) Call(*playing.clip, &TimelineClip::GraphStopped);
    for (Playing& playing : stopped) {
      Call(*playing.clip, &TimelineClip::Destroyed);
      playing.clip->CancelAll();
      playing.clip->Expire();
    }
    // One of the clips may be the caller, so they are freed later.
    std::ranges::move(stopped, std::back_inserter(ended));
    System<Loop>().Post([self = Ref<Timeline>(*this)] {
      if (self) const auto freed = std::exchange(self->ended, {});  // their destructors may stop the timeline
    });
  }
  time = 0;
}

void Timeline::SetTime(double seconds) {
  time = seconds;
  hasJumped = true;
  for (Playing& playing : clips) {
    const Phase now = playing.PhaseAt(time);
    const bool wasIn = playing.phase == Phase::In || playing.phase == Phase::JumpedOut;
    // A clip from 2 to 5 that is In stays so on a seek to 3, and no hook is called; a seek to 6
    // makes it JumpedOut, to be left at the next step.
    const bool holdsIt = playing.start <= time && now == Phase::Ahead;
    playing.phase = !wasIn ? now : holdsIt ? Phase::In : Phase::JumpedOut;
  }
}

bool Timeline::IsDone() const {
  return isBuilt && time >= length && std::ranges::none_of(clips, [](auto& clip) { return clip.phase == Phase::In; });
}

// The phase of a clip that playback is not currently inside.
Timeline::Phase Timeline::Playing::PhaseAt(double moment) const {
  // The second test is for marks, whose end equals their start: at exactly 4, a mark at 4 is still
  // Ahead and can fire.
  return moment < end || moment <= start ? Phase::Ahead : Phase::Behind;
}

void Timeline::Step(double seconds) {
  hasJumped = false;
  // Capped at the length, or at the current time if a seek has gone beyond it.
  double until = std::min(time + seconds * speed, std::max(length, time));
  const int build = builds;
  while (Playing* next = NextDue(until)) {
    Pass(*next);
    if (!isBuilt || builds != build) return;
    // The rest of the frame is dropped: the time stays where the freeze or the seek has put it.
    if (speed == 0 || hasJumped) until = time;
    hasJumped = false;
  }
  time = until;
}

// The next clip to leave or enter. At the same instant, leaving comes first.
Timeline::Playing* Timeline::NextDue(double until) {
  Playing* next = nullptr;
  double nextMoment = std::numeric_limits<double>::infinity();
  bool nextLeaves = false;
  for (Playing& playing : clips) {
    if (playing.phase == Phase::Behind) continue;
    const bool leaves = playing.phase != Phase::Ahead;
    const double moment =
        playing.phase == Phase::JumpedOut ? time : std::max(time, leaves ? playing.end : playing.start);
    // Frozen time doesn't leave a clip even at its end, but one that a seek has left is still due.
    const bool isFrozen = speed == 0 && playing.phase == Phase::In;
    if (isFrozen || moment > until || moment > nextMoment) continue;
    if (moment == nextMoment && (nextLeaves || !leaves)) continue;
    next = &playing;
    nextMoment = moment;
    nextLeaves = leaves;
  }
  return next;
}

void Timeline::Pass(Playing& playing) {
  TimelineClip& clip = *playing.clip;
  switch (playing.phase) {
    case Phase::Ahead:
      time = std::max(time, playing.start);
      playing.phase = Phase::In;
      return Call(clip, &TimelineClip::Entered);
    case Phase::In:
      time = std::max(time, playing.end);
      playing.phase = Phase::Behind;
      return Call(clip, &TimelineClip::Left);
    case Phase::JumpedOut:
      // After a seek to before its start, the clip is Ahead and can be entered again.
      playing.phase = playing.PhaseAt(time);
      return Call(clip, &TimelineClip::Left);
    case Phase::Behind:
      return;
  }
}

void Timeline::CallAll(Hook hook) {
  const int build = builds;
  for (size_t i = 0; isBuilt && builds == build && i < clips.size(); ++i) Call(*clips[i].clip, hook);
}

void Timeline::Call(TimelineClip& clip, Hook hook) {
  // Caught for each hook, so that one failing clip doesn't keep the others from being called.
  try {
    (clip.*hook)();
  } catch (...) {
    LogException("Timeline clip", std::current_exception());
  }
}

}  // namespace Engine
