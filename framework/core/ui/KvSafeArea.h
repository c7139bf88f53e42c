#pragma once

#include "engine/ui/Widget.h"
#include "framework/KvKit.h"

namespace KvKit {

// Keeps its object's widget, and so all children, inside the part of the parent that no notch covers.
//
//   Object& safe = root.AddChild("SafeArea");
//   safe.Add<Widget>();
//   safe.Add<KvSafeArea>();
class KvSafeArea final : public Component {
 public:
  struct Offsets {
    int Left, Right, Top, Bottom;
  };
  // How far the safe area is from each edge of the screen.
  static Offsets GetSafeAreaOffsets();

  void Enabled() override;

 private:
  void UpdateDimensions();
};

}  // namespace KvKit
