/*
 * Turns the display's safe area into widget anchors, and into distances from the screen edges.
 * While enabled, the component refits its widget whenever the resize watcher reports a change. Its
 * object needs a Widget before it is enabled.
 */
#include "framework/core/ui/KvSafeArea.h"

#include "engine/core/Runtime.h"
#include "framework/core/ui/KvScreenResizeWatcher.h"

namespace KvKit {

KvSafeArea::Offsets KvSafeArea::GetSafeAreaOffsets() {
  const Vector2 size = System<Display>().Size;
  const Rect safe = System<Display>().SafeArea;
  // Vertical positions count from the bottom. On a screen of 1080 x 2400 with a safe area from y
  // 80 and 2240 high, the top offset is 2400 - 2320 = 80 and the bottom one is 80.
  return {static_cast<int>(safe.x), static_cast<int>(size.x - safe.Right()), static_cast<int>(size.y - safe.Top()),
          static_cast<int>(safe.y)};
}

void KvSafeArea::Enabled() {
  KvScreenResizeWatcher::Instance().ScreenSizeChangedEvent.Listen(whileEnabled, [this] { UpdateDimensions(); });
  // The event reports only later changes, so the present size is applied here.
  UpdateDimensions();
}

void KvSafeArea::UpdateDimensions() {
  const Vector2 size = System<Display>().Size;
  const Rect safe = System<Display>().SafeArea;
  Widget& area = GetObject().Get<Widget>()->Filling();
  // Anchors are fractions of the parent: 80 of 2400 gives 0.033 below, and 2320 of 2400 gives
  // 0.967 above.
  area.AnchorMin = {safe.x / size.x, safe.y / size.y};
  area.AnchorMax = {safe.Right() / size.x, safe.Top() / size.y};
}

}  // namespace KvKit
