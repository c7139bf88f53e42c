/*
 * Keeps three kinds of widget in step with a state that changes at run time. The toggle repaints
 * its target image at the start and whenever Changed fires. The canvas group switches the
 * visibility and input of a sibling widget together. The menu polls its number of children and
 * resizes its sibling stack when that number changes.
 */
#include "framework/core/ui/components/WidgetComponents.h"

#include <stdexcept>

#include "framework/core/ui/components/RequireSibling.h"

namespace KvKit {

void KvToggleButton::Started() {
  // Keep the picture before the first ShowState, which may replace it with PressedSprite. It is
  // what the image gets back when the toggle goes off.
  normalSprite = TargetImage->Style.picture;
  Changed.Listen(*this, [this] { ShowState(); });
  SetOn(defaulValue);
  ShowState();
}

void KvToggleButton::ShowState() {
  if (Transition == TransitionKind::ColorTint)
    TargetImage->Style.tint = IsOn() ? Colors.Pressed : Colors.Normal;
  else if (Transition == TransitionKind::SpriteSwap)
    TargetImage->SetPicture(IsOn() ? PressedSprite : normalSprite);
  else
    throw std::logic_error("The transition of \"" + GetObject().Name + "\" is not implemented");
}

void EnableCanvasGroup::SetRenderer(bool active) {
  Widget& canvasGroup = RequireSibling<Widget>(*this);
  canvasGroup.Alpha = active ? 1 : 0;
  canvasGroup.Interactable = canvasGroup.BlocksTaps = active;
}

void KvGenericScrollableMenu::Started() {
  layoutElement = RequireSibling<Stack>(*this);
  layoutElement->FitsContent = false;
  Resize();
}

void KvGenericScrollableMenu::Update() {
  // Only the count matters, as each child adds one cell height: 5 children in cells 120 high make
  // 600.
  if (GetObject().Children().size() != children) Resize();
}

void KvGenericScrollableMenu::Resize() {
  children = GetObject().Children().size();
  layoutElement->Sized(0, float(children) * layoutElement->CellSize.y);
}

}  // namespace KvKit
