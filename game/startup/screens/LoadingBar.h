#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The progress bar that the splash and the router share. Each scene builds its own, in the same place, and it continues
// from where the app's start has got to, so the player sees one bar that only grows. A later visit to the router fills
// the router's part again.
//
// The bar glides to what was reported. Between reports it keeps creeping, ever more slowly, so that a slow connection
// doesn't look like a frozen game.
class LoadingBar final : public Component {
 public:
  enum class Phase { AppStart, Router };  // each has its own part of the bar

  explicit LoadingBar(Phase ofScene) : phase(ofScene) {}

  Ref<Slider> Bar;
  Ref<Label> Message;
  float Reached = 0;  // within the phase, from 0 to 1

  void Update() override;

 private:
  Phase phase;
};

// Adds the bar with its truck and its message, below the yard of the title screen.
LoadingBar& AddLoadingBar(WidgetParent root, LoadingBar::Phase phase);

}  // namespace Gavelon
