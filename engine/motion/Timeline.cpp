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
    Playing& playing = clips.emplace_back(entry.make(), entry.start, entry.start + entry.length, Place::Ahead);
    playing.place = playing.PlaceAt(time);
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
    std::vector<Playing> stopped = std::exchange(clips, {});
    for (Playing& playing : stopped)
      if (playing.place == Place::In || playing.place == Place::JumpedOut) Call(*playing.clip, &TimelineClip::Left);
    for (Playing& playing : stopped) Call(*playing.clip, &TimelineClip::GraphStopped);
    for (Playing& playing : stopped) {
      Call(*playing.clip, &TimelineClip::Destroyed);
      playing.clip->EndAll();
      playing.clip->Expire();
    }
    // The caller may be one of them.
    std::ranges::move(stopped, std::back_inserter(ended));
    System<Loop>().Post([self = Ref<Timeline>(*this)] {
      if (self) self->ended.clear();
    });
  }
  time = 0;
}

void Timeline::SetTime(double seconds) {
  time = seconds;
  hasJumped = true;
  for (Playing& playing : clips) {
    const Place now = playing.PlaceAt(time);
    const bool wasIn = playing.place == Place::In || playing.place == Place::JumpedOut;
    const bool holdsIt = playing.start <= time && now == Place::Ahead;
    playing.place = !wasIn ? now : holdsIt ? Place::In : Place::JumpedOut;
  }
}

bool Timeline::IsDone() const {
  return isBuilt && time >= length && std::ranges::none_of(clips, [](auto& clip) { return clip.place == Place::In; });
}

// Where a clip stands that playback is not in.
Timeline::Place Timeline::Playing::PlaceAt(double moment) const {
  return moment < end || moment <= start ? Place::Ahead : Place::Behind;
}

void Timeline::Step(double seconds) {
  hasJumped = false;
  double until = std::min(time + seconds * speed, std::max(length, time));
  const int build = builds;
  while (Playing* next = NextDue(until)) {
    Pass(*next);
    if (!isBuilt || builds != build) return;
    if (speed == 0 || hasJumped) until = time;
    hasJumped = false;
  }
  time = until;
}

// What playback comes to first on its way: at one moment the clips that it leaves, then those that it enters.
Timeline::Playing* Timeline::NextDue(double until) {
  Playing* next = nullptr;
  double nextMoment = std::numeric_limits<double>::infinity();
  bool nextLeaves = false;
  for (Playing& playing : clips) {
    if (playing.place == Place::Behind) continue;
    const bool leaves = playing.place != Place::Ahead;
    const double moment =
        playing.place == Place::JumpedOut ? time : std::max(time, leaves ? playing.end : playing.start);
    const bool isFrozen = speed == 0 && playing.place == Place::In;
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
  switch (playing.place) {
    case Place::Ahead:
      time = std::max(time, playing.start);
      playing.place = Place::In;
      return Call(clip, &TimelineClip::Entered);
    case Place::In:
      time = std::max(time, playing.end);
      playing.place = Place::Behind;
      return Call(clip, &TimelineClip::Left);
    case Place::JumpedOut:
      playing.place = playing.PlaceAt(time);
      return Call(clip, &TimelineClip::Left);
    case Place::Behind:
      return;
  }
}

void Timeline::CallAll(Hook hook) {
  const int build = builds;
  for (size_t i = 0; isBuilt && builds == build && i < clips.size(); ++i) Call(*clips[i].clip, hook);
}

void Timeline::Call(TimelineClip& clip, Hook hook) {
  try {
    (clip.*hook)();
  } catch (...) {
    LogException("Timeline clip", std::current_exception());
  }
}

}  // namespace Engine
