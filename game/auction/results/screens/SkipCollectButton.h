#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Collects what is left of the lot, one thing after the other: the boxes, then the junk, then the other items. Hidden
// in the tutorial.
class SkipCollectButton final : public Component {
 public:
  void Created() override;

 private:
  void OnButtonClicked();
  Task<> ProgressivelyCollectAll();
};

Button& AddSkipCollectButton(WidgetParent parent, std::string name);

}  // namespace Gavelon
