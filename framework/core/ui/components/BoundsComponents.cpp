/*
 * Measures widgets in world space, either to centre one on its anchor or to log and return its
 * bounds. The bounds include the widget's scale, so centring divides it out again.
 */
#include "framework/core/ui/components/BoundsComponents.h"

#include "engine/ui/Camera.h"
#include "framework/core/ui/components/RequireSibling.h"
#include "framework/core/utils/Utils.h"

namespace KvKit {

namespace {

Rect LoggedBounds(const Widget& widget) {
  const Rect bounds = WorldBounds(widget);
  Utils::DebugLog("centre", bounds.Center().x, bounds.Center().y, "extents", bounds.width / 2, bounds.height / 2);
  return bounds;
}

}  // namespace

void CentralizeTextureMesh::Centralize() {
  const Widget& mesh = RequireSibling<Widget>(*this);
  const Vector2 scale = WorldScale(mesh);
  // A widget scaled to nothing keeps its position, since the division below would fail.
  if (scale.x == 0 || scale.y == 0) return;
  const Rect bounds = WorldBounds(mesh);
  // The position is set, not added to, so repeating this in every frame causes no drift. A width
  // of 0.4 at scale 2 gives x = -0.1 * WorldUnit.
  GetObject().Position = Vector3{-bounds.width / scale.x, bounds.height / scale.y, 0} * (WorldUnit / 2);
}

Rect BoundsGeneratorFromMeshRenderer::GetBoundBox() const { return LoggedBounds(*meshRenderer); }

Rect BoundsGeneratorFromSprite::GetBoundBox() const { return LoggedBounds(*spriteRenderer); }

}  // namespace KvKit
