#include "testing/VisibleTexts.h"

#include <algorithm>
#include <ranges>

#include "engine/core/Runtime.h"
#include "engine/drawing/Pictures.h"
#include "engine/ui/RichText.h"
#include "engine/ui/TextMeasurer.h"
#include "engine/ui/Transform2D.h"
#include "engine/ui/WidgetTree.h"

namespace Testing {

using namespace Engine;

namespace {

constexpr float Faintest = 0.05f;  // a text with less opacity can't be read
constexpr float Opaque = 0.99f;

// The part of its bounds that a text's lines take.
Rect LinesOf(const Rect& bounds, const TextStyle& style) {
  const Vector2 size = System<ITextMeasurer>().Measure(style, {bounds.width, bounds.height}).Size;
  return {bounds.x + AlignOffset(style.horizontal, bounds.width - size.x),
          bounds.Top() - size.y - AlignOffset(style.vertical, bounds.height - size.y), size.x, size.y};
}

std::vector<Vector2> SamplePoints(const Rect& area) {
  std::vector<Vector2> points;
  for (const float x : {0.1f, 0.3f, 0.5f, 0.7f, 0.9f})
    for (const float y : {0.25f, 0.5f, 0.75f}) points.push_back({area.x + area.width * x, area.y + area.height * y});
  return points;
}

// A canvas that keeps some points of each text, and removes those over which something opaque is drawn later.
class Reader final : public Canvas {
 public:
  explicit Reader(const std::function<bool(const TextStyle&)>& wanted) : filter(wanted) {}

  std::vector<std::string> Texts() const {
    std::vector<std::string> visible;
    for (const Text& text : texts)
      if (!text.points.empty()) visible.push_back(text.plain);
    return visible;
  }

  void DrawText(const Rect& bounds, const TextStyle& style) override {
    if (bounds.IsEmpty() || style.color.a * groups.back().opacity < Faintest || !filter(style)) return;
    const Rect area = OnScreen(LinesOf(bounds, style));
    if (!area.IsEmpty()) texts.push_back({PlainText(style), SamplePoints(area)});
  }
  void DrawBox(const Rect& bounds, const BoxStyle& style) override {
    Cover(std::min(style.top.a, style.bottom.a), [&](Vector2 point) { return bounds.Contains(point); });
  }
  void DrawPicture(const Rect& bounds, const PictureStyle& style) override {
    if (!style.picture || (style.fill != FillDirection::None && style.fillAmount < 1)) return;
    Cover(style.tint.a, [&](Vector2 point) { return OpacityAt(bounds, style, point) >= Opaque; });
  }
  void DrawQuad(const std::array<Vector2, 4>&, Vector2, const PictureStyle&) override {}

  void Push(Vector2 about, Vector2 scale, float rotation, float opacity) override {
    groups.push_back({{about, scale, rotation}, groups.back().opacity * opacity, groups.back().mask});
  }
  void PushMask(const Rect& bounds) override { groups.push_back({{}, groups.back().opacity, OnScreen(bounds)}); }
  void Pop() override { groups.pop_back(); }

 private:
  struct Text {
    std::string plain;
    std::vector<Vector2> points;  // on the screen
  };
  struct Group {
    Transform2D transform;  // relative to the group before
    float opacity;
    Rect mask;  // on the screen
  };

  // The box around a rectangle of the current group, as far as the masks show it.
  Rect OnScreen(const Rect& bounds) const {
    return BoxAround(bounds, [&](Vector2 corner) { return ToScreen(corner); }).Intersection(groups.back().mask);
  }

  Vector2 ToScreen(Vector2 point) const {
    for (const Group& group : groups | std::views::reverse) point = group.transform.Apply(point);
    return point;
  }

  Vector2 FromScreen(Vector2 point) const {
    for (const Group& group : groups) point = group.transform.ApplyInverse(point);
    return point;
  }

  void Cover(float opacity, std::predicate<Vector2> auto covers) {
    if (opacity * groups.back().opacity < Opaque) return;
    for (Text& text : texts)
      std::erase_if(text.points,
                    [&](Vector2 point) { return groups.back().mask.Contains(point) && covers(FromScreen(point)); });
  }

  const std::function<bool(const TextStyle&)>& filter;
  std::vector<Text> texts;
  std::vector<Group> groups{{{}, 1, System<Display>().Bounds()}};
};

}  // namespace

std::vector<std::string> VisibleTexts(const std::function<bool(const TextStyle&)>& filter) {
  Reader reader(filter);
  DrawScenes(reader);
  return reader.Texts();
}

}  // namespace Testing
