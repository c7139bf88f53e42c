#pragma once

#include <vector>

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The root of "AuctionUI": the controls of one lot. The scene opens with the inspection, during which they are off, and
// unloads itself after the sale.
class AuctionUIController final : public Component {
 public:
  Ref<Widget> controls;  // the parent of everything that slides in and out; it fills the screen
  Ref<Animator> animator;
  std::vector<Ref<Widget>> disableInspectButtons;
  double unloadSceneDelay = 1;

  void Created() override;

 private:
  void SetButtonInteractable(bool enabled);
  Task<> UnloadUIScene();

  TaskGroup untilSale;
};

void BuildAuctionUI(Object& root);

}  // namespace Gavelon
