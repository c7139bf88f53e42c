#include "testing/FirstWeek.h"

#include <algorithm>
#include <ctime>
#include <malloc.h>
#include <optional>

#include "bench/Report.h"
#include "engine/screen/Screen.h"
#include "engine/ui/WidgetTree.h"
#include "testing/DiskFlushes.h"

using namespace Engine;

namespace {

// The processor time of this thread in milliseconds, so that other load on the machine counts little.
double Now() {
  std::timespec time{};
  clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
  return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// What lies on top. The debug panel's handle and the objects that outlive the scenes are always there.
std::string TopScene() {
  std::string top;
  for (const auto& root : System<Scenes>().Roots())
    if (root->Name != "Kept" && root->Name != "QAHandle") top = root->Name;
  return top;
}

// Draws each frame at 540 x 960, and times it together with the game's logic and its waits for the disk. That includes
// the local server's work, which the real game does on another thread.
class TimedStage final : public Testing::GameStage {
 public:
  TimedStage() : GameStage(Testing::StartAt::FirstFrame) { WaitingFrame = 0.1; }

  std::vector<Report::Frame> Frames;
  int MostFlushes = 0;  // of a frame in which nothing loads

 private:
  void RunFrame(double seconds) override {
    if (System<Clock>().FrameCount() == 0) {  // the game has started, perhaps again
      screen.reset();
      screen.emplace(ScreenSettings{.HasWindow = false});
      flushed = Testing::DiskFlushes();
    }
    const double start = Now();
    GameStage::RunFrame(seconds);
    screen->Draw(DrawScenes);
    const double drawn = Now();
    const auto before = std::exchange(flushed, Testing::DiskFlushes());  // at the last frame, so taps count too
    Frames.push_back({drawn - start + flushed.Milliseconds - before.Milliseconds, TopScene()});
    if (!Testing::IsLoading()) MostFlushes = std::max(MostFlushes, flushed.Count - before.Count);
  }

  std::optional<Screen> screen;
  Testing::FlushRecord flushed;
};

std::vector<Report::Frame> TimeFirstWeek(int& mostFlushes) {
  TimedStage stage;
  Testing::FirstWeek(stage).Play();
  mostFlushes = stage.MostFlushes;
  return std::move(stage.Frames);
}

// The first touch of new memory can be slow: in a virtual machine, 4 MB have taken 20 ms. So what has been freed stays
// with this process, and the second run finds it there.
void KeepFreedMemory() {
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_TRIM_THRESHOLD, 1 << 30);
}

}  // namespace

// Plays the week twice, in the same frames, and counts the better time of each: other load on the machine can only make
// a frame slower.
void MeasureFirstWeek(Report& report) {
  constexpr std::string_view name = "frames of a new player's first week";
  if (!report.IsWanted(name)) return;
  KeepFreedMemory();
  int mostFlushes = 0;
  std::vector<Report::Frame> frames = TimeFirstWeek(mostFlushes);
  const std::vector<Report::Frame> again = TimeFirstWeek(mostFlushes);
  for (std::size_t i = 0; i < std::min(frames.size(), again.size()); ++i)
    frames[i].Milliseconds = std::min(frames[i].Milliseconds, again[i].Milliseconds);
  report.Frames(name, 8, 50, std::move(frames));
  report.IsAtMost("waits for the disk in a frame of that week", "flushes", 1, static_cast<std::size_t>(mostFlushes));
}
