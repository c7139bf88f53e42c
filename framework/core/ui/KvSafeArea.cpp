#include "framework/core/ui/KvSafeArea.h"

#include "engine/core/Runtime.h"
#include "framework/core/ui/KvScreenResizeWatcher.h"

namespace KvKit {

KvSafeArea::Offsets KvSafeArea::GetSafeAreaOffsets() {
  const auto& [size, safe] = System<Display>();
  return {static_cast<int>(safe.x), static_cast<int>(size.x - safe.Right()), static_cast<int>(size.y - safe.Top()),
          static_cast<int>(safe.y)};
}

void KvSafeArea::Enabled() {
  KvScreenResizeWatcher::Instance().ScreenSizeChangedEvent.Listen(whileEnabled, [this] { UpdateDimensions(); });
  UpdateDimensions();
}

void KvSafeArea::UpdateDimensions() {
  const auto& [size, safe] = System<Display>();
  Widget& area = GetObject().Get<Widget>()->Filling();
  area.AnchorMin = {safe.x / size.x, safe.y / size.y};
  area.AnchorMax = {safe.Right() / size.x, safe.Top() / size.y};
}

}  // namespace KvKit
