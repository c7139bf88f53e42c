#pragma once

#include <string>
#include <string_view>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Shows whether a tab of the lobby is the selected one. It is on the object of the tab's button.
class ButtonSelect final : public Component {
 public:
  Ref<Animator> myAnimator;
  bool Selected = false;

  void Started() override { myAnimator->SetBool("Selected", Selected); }
  void ToggleBool(bool selected);  // with a sound, when the tab becomes selected
};

// A tab with a picture and a caption. It fills its parent.
Button& AddTabButton(WidgetParent parent, std::string name, std::string_view pictureKey, const LabelText& caption);

}  // namespace Gavelon
