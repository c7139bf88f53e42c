/*
 * Shows, moves and hides the price tag. Show sets a target, LateUpdate then keeps the tag over it,
 * and Hide lets go of it once the exit has played. AddInspectPrice builds the widgets and fills
 * the references that these methods need.
 */
#include "game/auction/inspect/screens/InspectPrice.h"

#include <algorithm>

#include "engine/ui/Display.h"

namespace Gavelon {

namespace {

constexpr Vector2 TagSize{600, 150};

const AnimatorController TagMotion{
    .States = {{.Name = "Hidden", .Moves = {FadeFrom(0, 0)}},
               {.Name = "In", .Length = 0.25, .Next = "idle", .Moves = {FadeFrom(1), ScaleFrom(0.2f), RotateTo(0)}},
               {.Name = "idle"},
               {.Name = "Out", .Length = 0.2, .Moves = {FadeTo(0, Ease::InQuad), ScaleTo(0.4f), RotateTo(-25)}}}};

}  // namespace

void InspectPrice::Show(const Widget& thing, const std::string& tip) {
  target = thing;
  text->SetText(tip);
  // "In" turns to 0 from the present angle, so the swing needs this start; before the first
  // showing, no "Out" has left it at -25.
  GetObject().Motion.Rotation = -25;
  animator->SetTrigger("In");
}

Task<> InspectPrice::Hide() {
  animator->SetTrigger("Out");
  // "Out" has to be entered before its end can be awaited. The target stays until then, so the
  // leaving tag still follows it.
  co_await animator->Reaching("Out");
  co_await animator->Finishing("Out");
  target = nullptr;
}

void InspectPrice::LateUpdate() {
  if (!target) return;
  const Rect thing = target->ScreenBounds();
  const float x = thing.Center().x;
  anchor->SetScreenPosition({x, thing.Top() - Theme::Gap});
  const float margin = TagSize.x / 2 + Theme::Tight;
  // The anchor stays over the thing and the tag alone shifts. If the margin were 320, a thing at x
  // = 100 would move the tag 220 to the right.
  tag->GetObject().Position.x = std::clamp(x, margin, Display::Width - margin) - x;
}

InspectPrice& AddInspectPrice(WidgetParent parent) {
  Widget& anchor = AddWidget<Widget>(parent, "InspectPrice").Sized(0, 0);
  anchor.Order = 1;  // over the HUD, whose scenes open later
  auto& price = anchor.GetObject().Add<InspectPrice>();
  price.anchor = anchor;
  Box& tag = AddWidget<Box>(anchor, "Tag").At(Anchor::Bottom, {0, 44}).Sized(TagSize.x, TagSize.y);
  tag.Style = Theme::Surface(Theme::Cardboard, Theme::CardRadius, 6, 14);
  price.tag = tag;
  // Hangs on the anchor, not on the tag, so it stays at the thing while the tag is shifted.
  AddImage(anchor, "String", "inspect/string").At(Anchor::Bottom, {0, -6}).Sized(72, 72);
  AddImage(tag, "Coin", "coin").At(Anchor::Left, {Theme::Gap, 0}).Sized(84, 84);
  price.text = AddText(tag, "Tip", "").At(Anchor::Right, {-Theme::Gap, 0}).Sized(TagSize.x - 160, TagSize.y - 24);
  price.text->Style.weight = FontWeight::Bold;
  price.animator = anchor.GetObject().Add<Animator>(TagMotion);
  return price;
}

}  // namespace Gavelon
