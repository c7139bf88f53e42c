#pragma once

#include "engine/ui/Image.h"
#include "framework/KvKit.h"

// Components that work with the bounds of a picture or a text in the world; see WorldBounds in engine/ui/Camera.h.
namespace KvKit {

// Moves its object left and up by half of what its widget shows, in every frame. That centres a text which starts at
// its pivot, in the upper left corner, on its anchor.
class CentralizeTextureMesh final : public Component {
 public:
  void Started() override { Centralize(); }
  void Update() override { Centralize(); }
  void Centralize();
};

class IBoundsGenerator {
 public:
  virtual ~IBoundsGenerator() = default;

  // Logs and returns the bounds, in world units.
  virtual Rect GetBoundBox() const = 0;
};

class BoundsGeneratorFromMeshRenderer final : public Component, public IBoundsGenerator {
 public:
  Ref<Widget> meshRenderer;

  Rect GetBoundBox() const override;
};

class BoundsGeneratorFromSprite final : public Component, public IBoundsGenerator {
 public:
  Ref<Image> spriteRenderer;

  Rect GetBoundBox() const override;
};

}  // namespace KvKit
