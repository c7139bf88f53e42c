#include "testing/TapTargets.h"

#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Input.h"
#include "engine/ui/WidgetTree.h"

namespace Testing {

using namespace Engine;

bool IsWithinReach(const Widget& widget) {
  if (!widget.IsInteractable()) return false;
  const Vector2 middle = widget.ScreenBounds().Center();
  return System<Display>().Bounds().Contains(middle) && TopmostAt(middle) == &widget;
}

static void Collect(const Object& object, bool reacts, std::vector<Widget*>& found) {
  if (!IsShown(object)) return;
  reacts = reacts || object.Get<ITapTarget>();
  if (Widget* widget = object.GetWidget(); widget && widget->CatchesTaps && reacts) found.push_back(widget);
  for (const auto& child : object.Children()) Collect(*child, reacts, found);
}

std::vector<Widget*> TapTargets() {
  std::vector<Widget*> found;
  for (const auto& root : System<Scenes>().Roots()) Collect(*root, false, found);
  return found;
}

}  // namespace Testing
