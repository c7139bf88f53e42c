/*
 * Splits a box's picture in two at a height measured from its opaque pixels. The upper part is
 * shown by a copy in a clipped widget, which flies off by its own animator. The original stays and
 * is cut down to the lower part by its fill amount.
 */
#include "game/auction/lots/screens/BoxLid.h"

#include "engine/drawing/Pictures.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"

namespace Gavelon {

static constexpr float LidShare = 0.34f;  // of the box's height

static const AnimatorController LidMotion{
    .States = {{.Name = "Up",
                .Length = 0.3,
                .Next = "Down",
                .Moves = {SlideYTo(330), SlideXTo(90, Ease::Linear), RotateTo(-50, Ease::Linear)}},
               {.Name = "Down",
                .Length = 0.3,
                .Moves = {SlideYTo(120, Ease::InQuad), SlideXTo(190, Ease::Linear), RotateTo(-110, Ease::Linear),
                          FadeTo(0, Ease::InQuad)}}}};

// The part of the picture, from its lower edge, that stays when the lid is off.
static float BelowLid(const Picture& picture) {
  constexpr int grid = 32;
  const PixelArea opaque = Rasterize(picture, grid, grid).OpaqueArea();
  // If the opaque rows run from 8 to 32, the cut is 8 + 0.34 * 24 = 16.16 rows from the top, and 1
  // - 16.16 / 32 = 0.495 of the picture stays.
  return 1 - (float(opaque.top) + LidShare * float(opaque.Height())) / grid;
}

void ThrowLidOff(Image& box, Widget& card) {
  if (!box.Style.picture) return;
  const float below = BelowLid(*box.Style.picture), size = box.Height();
  Widget& lid = AddWidget<Widget>(card, "Lid").Sized(size, size * (1 - below));
  lid.At(Anchor::Bottom, {0, box.GetObject().Position.y + size * below}).Pivot = Anchor::Bottom;
  lid.Order = 0;  // in front of the whole world
  Widget& window = AddWidget<Widget>(lid, "Window").Filling();
  // The copy has the full size of the picture but hangs from the top of a window as high as the
  // lid, so clipping removes what is below.
  window.ClipsChildren = true;
  AddImage(window, "Picture").At(Anchor::Top).Sized(size, size).Style = box.Style;
  lid.GetObject().Add<Animator>(LidMotion);
  // Only after the style was copied, or the lid would be cut as well.
  box.Style.fill = FillDirection::Vertical;
  box.Style.fillAmount = below;
}

}  // namespace Gavelon
