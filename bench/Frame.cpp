#include "bench/Report.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"

using namespace Engine;

namespace {

struct Counter : Component {
  void Update() override { ++Frames; }
  int Frames = 0;
};

Task<> WaitFor(const bool* flag) {
  co_await Until([flag] { return *flag; });
}

const Template Card{"Card", [](Object& root) {
                      for (int i = 0; i < 19; ++i) root.AddChild("Part").Add<Counter>();
                    }};

}  // namespace

void MeasureFrame(Report& report) {
  Runtime runtime;
  const auto frame = [&] { runtime.Frame(0.016); };
  report.Time("instantiate and destroy a template of 20 objects", 10, [&] {
    Instantiate(Card).Destroy();
    frame();
  });

  const bool never = false;
  for (int i = 0; i < 500; ++i) System<Scenes>().CreateObject("Counter").Add<Counter>();
  for (int i = 0; i < 1000; ++i) WaitFor(&never);
  report.AllocatesNothing("frame in which nothing changes", frame);

  Object& moving = System<Scenes>().CreateObject("Moving");
  Counter& owner = moving.Add<Counter>();
  for (int i = 0; i < 100; ++i) TweenTo(owner, moving, &Object::Position, {1000, 1000, 0}, 0.7).BackAndForth();
  report.Time("frame of 500 components, 1,000 conditions, 100 tweens", 100, frame);
  report.AllocatesNothing("frame in which 100 tweens run", frame);
}
