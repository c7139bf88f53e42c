#pragma once

#include "engine/ui/Widget.h"

namespace Engine {

// A ring of dots that runs while something is awaited.
class Spinner : public Widget {
 public:
  Color Dots;

  void Draw(Canvas& canvas, const Rect& bounds) override;
};

}  // namespace Engine
