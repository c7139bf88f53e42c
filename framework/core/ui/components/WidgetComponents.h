#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Stack.h"
#include "engine/ui/Toggle.h"
#include "framework/KvKit.h"

// Small additions to the engine's widgets.
namespace KvKit {

// A toggle that draws nothing itself: its target image looks pressed while it is on.
//
//   auto& mute = AddWidget<KvToggleButton>(panel, "Mute");
//   mute.TargetImage = AddImage(mute, "Icon", "sound").Filling();
//   mute.Transition = KvToggleButton::TransitionKind::SpriteSwap;
//   mute.PressedSprite = System<Assets>().ReadPicture("mute");
class KvToggleButton final : public Toggle {
 public:
  // None and Animation are not implemented: they log an error at the start and at every change.
  enum class TransitionKind { None, ColorTint, SpriteSwap, Animation };

  bool defaulValue = false;  // the state at the start
  Ref<Image> TargetImage;
  TransitionKind Transition = TransitionKind::ColorTint;
  ColorStates Colors;
  PicturePtr PressedSprite;

  void Started() override;
  void Draw(Canvas& canvas, const Rect& bounds) override {}

 private:
  void ShowState();

  PicturePtr normalSprite;
};

// Shows or hides its object's widget with all descendants. They stay active, and keep their place in a stack.
class EnableCanvasGroup final : public Component {
 public:
  void SetRenderer(bool active);
  void EnableRenderer() { SetRenderer(true); }
  void DisableRenderer() { SetRenderer(false); }
};

// Keeps its object's grid as high as one cell for each child, so the content of a scroll view follows its rows. Spacing
// and padding are not added; Stack::FitsContent, which this turns off, would count them.
class KvGenericScrollableMenu final : public Component {
 public:
  void Started() override;
  void Update() override;

 private:
  void Resize();

  Ref<Stack> layoutElement;
  size_t children = 0;
};

}  // namespace KvKit
