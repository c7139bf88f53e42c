#pragma once

#include <string>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The tag with a tip about a thing's worth. It swings out over that thing, follows it, and stays on the screen.
class InspectPrice final : public Component {
 public:
  void Show(const Widget& thing, const std::string& tip);
  Task<> Hide();

  void LateUpdate() override;

  Ref<Widget> anchor;  // the point over the thing
  Ref<Widget> tag;
  Ref<Label> text;
  Ref<Animator> animator;

 private:
  Ref<const Widget> target;
};

InspectPrice& AddInspectPrice(WidgetParent parent);

}  // namespace Gavelon
