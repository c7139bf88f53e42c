#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// A rotating ring of dots that shows that the game is busy.
class Spinner : public Widget {
 public:
  Color Dots;

  void Draw(Canvas& canvas, const Rect& bounds) override;
};

}  // namespace Engine
