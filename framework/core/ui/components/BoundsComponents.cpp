#include "framework/core/ui/components/BoundsComponents.h"

#include <fmt/format.h>

#include "engine/core/Console.h"
#include "engine/ui/Camera.h"
#include "framework/core/ui/components/RequireSibling.h"

namespace KvKit {

namespace {

Rect LoggedBounds(const Widget& widget) {
  const Rect bounds = WorldBounds(widget);
  LogInfo(fmt::format("centre ({:.2f}, {:.2f}), extents ({:.2f}, {:.2f})", bounds.Center().x, bounds.Center().y,
                      bounds.width / 2, bounds.height / 2));
  return bounds;
}

}  // namespace

void CentralizeTextureMesh::Centralize() {
  const Widget& mesh = RequireSibling<Widget>(*this);
  const Vector2 scale = WorldScale(mesh);
  if (scale.x == 0 || scale.y == 0) return;
  const Rect bounds = WorldBounds(mesh);
  GetObject().Position = Vector3{-bounds.width / scale.x, bounds.height / scale.y, 0} * (WorldUnit / 2);
}

Rect BoundsGeneratorFromMeshRenderer::GetBoundBox() const { return LoggedBounds(*meshRenderer); }

Rect BoundsGeneratorFromSprite::GetBoundBox() const { return LoggedBounds(*spriteRenderer); }

}  // namespace KvKit
