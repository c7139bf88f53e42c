#include "engine/ui/Camera.h"

#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/drawing/Pictures.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextMeasurer.h"
#include "engine/ui/Transform2D.h"

namespace Engine {

namespace {

// The way from a widget's coordinates into the world: the transforms of its ancestors below `end`, and then a shift to
// `origin` and a division by `zoom`.
struct WorldSpace {
  explicit WorldSpace(const Widget& widget) : start(&widget.GetObject()) {
    const CameraCanvas* canvas = start->GetInParents<CameraCanvas>();
    if (!canvas) return;
    if (canvas->Mode == RenderMode::World) {
      end = &canvas->GetObject();
      origin = canvas->Bounds().Center();
    } else {
      zoom = canvas->Zoom();
    }
  }

  Vector2 operator()(Vector2 point) const {
    for (const Object* object = start; object != end; object = object->Parent())
      point = Transform2D(*object).Apply(point);
    return {(point.x - origin.x) / (zoom * WorldUnit), (point.y - origin.y) / (zoom * WorldUnit)};
  }

  const Object* start;
  const Object* end = nullptr;
  Vector2 origin = System<Display>().Bounds().Center();
  float zoom = 1;
};

Rect TextBounds(const Rect& bounds, const TextStyle& style) {
  const Vector2 size = System<ITextMeasurer>().Measure(style, {bounds.width, bounds.height}).Size;
  return {bounds.x + AlignOffset(style.horizontal, bounds.width - size.x),
          bounds.Top() - AlignOffset(style.vertical, bounds.height - size.y) - size.y, size.x, size.y};
}

Rect ShownBounds(const Widget& widget) {
  if (const auto* image = dynamic_cast<const Image*>(&widget)) return PictureBounds(widget.Bounds(), image->Style);
  if (const auto* label = dynamic_cast<const Label*>(&widget)) return TextBounds(widget.Bounds(), label->Style);
  return widget.Bounds();
}

}  // namespace

Camera* Camera::Main() {
  for (Camera* camera : System<Scenes>().FindAll<Camera>())
    if (camera->IsActive()) return camera;
  return nullptr;
}

float Camera::Zoom() const { return System<Display>().Size.y / (2 * OrthographicSize * WorldUnit); }

Vector3 WorldPosition(const Object& object) {
  return object.Parent() ? WorldPosition(*object.Parent()) + object.Position : object.Position;
}

float Camera::ScaleAt(float z) const {
  const float distance = z - Eye().z;
  return distance >= 1 ? FocalLength / distance : 0;
}

Vector2 Camera::Project(Vector3 point) const {
  const Vector3 seen = point - Eye();
  return System<Display>().Bounds().Center() + Horizon + Vector2{seen.x, seen.y} * ScaleAt(point.z);
}

// The zoom is part of the layout, so it never lags a frame behind the camera.
void CameraCanvas::Arrange(const Rect& bounds) {
  const float scale = Mode == RenderMode::World ? Zoom() : 1;
  GetObject().Scale = {scale, scale, 1};
  Widget::Arrange(bounds);
}

Vector2 WorldPosition(const Widget& widget) {
  const Rect bounds = widget.Bounds();
  return WorldSpace(widget)({bounds.x + bounds.width * widget.Pivot.x, bounds.y + bounds.height * widget.Pivot.y});
}

Rect WorldBounds(const Widget& widget) { return BoxAround(ShownBounds(widget), WorldSpace(widget)); }

Vector2 WorldScale(const Widget& widget) {
  const WorldSpace space(widget);
  Vector2 scale{1 / space.zoom, 1 / space.zoom};
  for (const Object* object = space.start; object != space.end; object = object->Parent()) {
    const Vector2 own = Transform2D(*object).Scale;
    scale = {scale.x * own.x, scale.y * own.y};
  }
  return scale;
}

}  // namespace Engine
