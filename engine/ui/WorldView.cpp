/*
 * Projects cards and quads through a camera into ordinary widget bounds, and turns their distance
 * into drawing orders. Arrange walks the objects below the view, adds up their positions and
 * places each world widget. Raycast and PointerDown build on that: they need current bounds and
 * orders to find the card under or near a finger.
 */
#include "engine/ui/WorldView.h"

#include <algorithm>
#include <ranges>

#include "engine/drawing/Pictures.h"
#include "engine/ui/Transform2D.h"
#include "engine/ui/WidgetTree.h"

namespace Engine {
namespace {

constexpr int BackdropOrder = -10'000'000;
constexpr float OrdersPerUnit = 10;

// Ten steps per unit, kept between the backdrop and 0: a distance of 150 gives -1500, and 0 or
// less gives -1. Distances that fall into the same step tie.
int OrderAt(float distance) { return -int(std::clamp(distance * OrdersPerUnit, 1.0f, float(-BackdropOrder - 1))); }

DrawDepth DepthOfCard(const Card* card) { return DepthOf(card->GetObject()); }

// Keeps the hits sorted, with the one that is drawn last in front.
void CollectHits(const Object& object, Vector2 point, float slack, std::vector<Card*>& hits) {
  if (!IsShown(object)) return;
  if (auto* card = dynamic_cast<Card*>(object.GetWidget()); card && card->IsHitAt(point, slack))
    hits.insert(std::ranges::lower_bound(hits, DepthOfCard(card), std::greater(), DepthOfCard), card);
  for (auto& child : object.Children()) CollectHits(*child, point, slack, hits);
}

}  // namespace

float Card::Place(const Camera& camera, Vector3 position) {
  const Vector2 pivot = camera.Project(position);
  const float scale = camera.ScaleAt(position.z) / Resolution;
  SetBounds(GetObject(), {pivot.x - Pivot.x * Size.x, pivot.y - Pivot.y * Size.y, Size.x, Size.y});
  GetObject().Scale = {scale, scale, 1};
  return position.z;
}

bool Card::IsHitAt(Vector2 screenPoint, float slack) const {
  if (!Collider) return false;
  // Uses the bounds of the last layout, so the view must have been arranged before.
  const Vector2 point = Engine::FromScreen(Collider->GetObject(), screenPoint);
  return OpacityAt(Collider->LastBounds(), Collider->Style, point, slack) >= 0.5f;
}

bool Card::IsHitBy(Vector2 point, const Rect&) const { return IsHitAt(ToScreen(GetObject(), point)); }

float Quad::Place(const Camera& camera, Vector3 position) {
  const auto [nearest, farthest] = std::ranges::minmax(Corners | std::views::transform(&Vector3::z));
  // If the nearest corner is in front of the camera, the others are too.
  isInFront = camera.ScaleAt(position.z + nearest) > 0;
  std::ranges::transform(Corners, onScreen.begin(), [&](Vector3 corner) { return camera.Project(position + corner); });
  SetBounds(GetObject(), BoxAround(onScreen));
  return position.z + farthest;
}

void Quad::Draw(Canvas& canvas, const Rect& bounds) {
  if (!isInFront) return;
  // A copy, so that the shift doesn't add up from one drawing to the next.
  std::array corners = onScreen;
  for (Vector2& corner : corners) corner = corner + (bounds.Center() - LastBounds().Center());  // by an animation
  canvas.DrawQuad(corners, Size, Style);
}

WorldView::WorldView() {
  AnchorMin = Size = {0, 0};
  AnchorMax = {1, 1};
  Order = BackdropOrder;
  CatchesTaps = true;
}

void WorldView::Arrange(const Rect& bounds) {
  if (ViewCamera) PlaceChildren(GetObject(), WorldPosition(GetObject()), ViewCamera->Eye().z, bounds);
}

void WorldView::PlaceChildren(const Object& parent, Vector3 origin, float eyeZ, const Rect& bounds) {
  for (auto& child : parent.Children()) {
    const Vector3 position = origin + child->Position;
    // Only objects without a widget pass their position on to their children.
    if (!child->GetWidget())
      PlaceChildren(*child, position, eyeZ, bounds);
    else if (auto* widget = dynamic_cast<WorldWidget*>(child->GetWidget()))
      widget->Order = OrderAt(widget->Place(*ViewCamera, position) - eyeZ);
    else
      ArrangeByAnchors(*child, bounds);
  }
}

std::vector<Card*> WorldView::Raycast(Vector2 screenPoint) const {
  ArrangeAll(GetObject());
  std::vector<Card*> hits;
  // Widens the search in steps of 14 up to 112 and stops at the first that hits, so a card close
  // to the finger beats one nearer to the camera but farther aside.
  for (float slack = Card::FingerSlack; hits.empty() && slack <= Fingertip; slack += Card::FingerSlack)
    CollectHits(GetObject(), screenPoint, slack, hits);
  return hits;
}

void WorldView::PointerDown(Vector2 point) {
  const std::vector<Card*> nearest = Raycast(point);
  // Only the front card is asked; if it takes no taps, the tap is dropped.
  auto* target = nearest.empty() ? nullptr : nearest.front()->GetObject().Get<ITapTarget>();
  if (target) target->PointerDown(point);
}

}  // namespace Engine
