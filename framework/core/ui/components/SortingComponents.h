#pragma once

#include <string>

#include "engine/ui/Widget.h"
#include "framework/KvKit.h"

// Components that set the draw order of their object's widget: its Order, and the layer that it is LiftedTo.
//
// - A sorting layer is "Default", the scene's own layer, or the name of a higher Layer, such as "Guide". An unknown
//   name is logged and counts as "Default".
// - An order below 0 lies under all ordinary widgets of the layer, so give the background a still lower one.
namespace KvKit {

// Applies a fixed layer and order, when it is created and again when it starts.
class ForceSortingLayer final : public Component {
 public:
  std::string SortingLayerName = "Default";
  int SortingOrder = 0;

  void Created() override { Apply(); }
  void Started() override { Apply(); }

 private:
  void Apply();
};

// Keeps a fixed layer and order, or with `forceBehindFather` stays just behind its parent's Image, as a shadow does.
class ForceSpriteBehindFather final : public Component {
 public:
  std::string SortingLayerName = "Default";
  int SortingOrder = 0;
  bool forceBehindFather = false;

  void Enabled() override { Setup(); }
  void Update() override;
  void Setup();

 private:
  Ref<Widget> spriteRenderer;
  Ref<Widget> fatherRenderer;
};

// Draws what is lower in the world over what is higher, as for people who stand on a floor.
class SortSpriteByYDistance final : public Component {
 public:
  float yOffsetRelative = 0;      // which height counts, in half heights of the picture: -1 is its feet
  bool updateOffset = true;       // false: the picture's height is measured only at the start
  float distanceMultiplier = 10;  // steps of order per world unit
  Ref<Widget> positionReference;  // if empty, its own widget

  void Started() override;
  void Update() override;
  float GetCorrectedYPosition();

 private:
  void MeasureOffset();

  Ref<Widget> spriteRenderer;
  float yOffset = 0;
};

}  // namespace KvKit
