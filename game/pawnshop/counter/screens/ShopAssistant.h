#pragma once

#include <string_view>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Vesk, the shop's parrot, who flies in with a hint and points at the shelves.
class ShopAssistant final : public Component {
 public:
  Ref<Animator> animator;
  Ref<Label> textFeedback;

  void Show(std::string_view textKey);
  void Hide();
};

ShopAssistant& AddShopAssistant(WidgetParent counter);

}  // namespace Gavelon
