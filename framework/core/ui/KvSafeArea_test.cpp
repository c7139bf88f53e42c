/*
 * Runs frames on a bare runtime and changes the display between them, to check that the resize
 * watcher reports real changes once and that the safe area widget follows them.
 */
#include "framework/core/ui/KvSafeArea.h"

#include <gtest/gtest.h>

#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "framework/core/ui/KvScreenResizeWatcher.h"

namespace KvKit {
namespace {

TEST(KvSafeArea, FollowsTheScreen) {
  Runtime runtime;
  Object& object = System<Scenes>().CreateObject("SafeArea");
  const Widget& area = object.Add<Widget>();
  object.Add<KvSafeArea>();
  int changes = 0;
  // Listening starts before the first frame, so the watcher's initial report is counted too.
  const Subscription counting = KvScreenResizeWatcher::Instance().ScreenSizeChangedEvent.Listen([&] { ++changes; });
  for (int i = 0; i < 3; ++i) runtime.Frame(0.1);
  EXPECT_EQ(changes, 1) << "the first frame counts as a change, and no other";

  // Size and safe area change together but must count as one change. The area leaves 80 free below
  // and 2400 - 80 - 2240 = 80 above.
  System<Display>() = {{1080, 2400}, {0, 80, 1080, 2240}};
  for (int i = 0; i < 3; ++i) runtime.Frame(0.1);
  EXPECT_EQ(changes, 2);
  EXPECT_FLOAT_EQ(area.ScreenBounds().y, 80);
  EXPECT_FLOAT_EQ(area.ScreenBounds().height, 2240);
  const auto offsets = KvSafeArea::GetSafeAreaOffsets();
  EXPECT_EQ(offsets.Top, 80);
  EXPECT_EQ(offsets.Bottom, 80);

  // The watcher reports a size change only from one whole unit on.
  System<Display>().Size.x += 0.5f;
  runtime.Frame(0.1);
  EXPECT_EQ(changes, 2) << "half a unit is no change";
}

}  // namespace
}  // namespace KvKit
