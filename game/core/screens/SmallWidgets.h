#pragma once

#include <string>
#include <string_view>

#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widget.h"
#include "game/Gavelon.h"

// Small behaviours to add to the object of a widget.
//
//   button.GetObject().Add<ShrinkButtonOnClick>();
//   rays.GetObject().Add<RotateImage>().speed = -20;
namespace Gavelon {

// Shrinks the button of its object for a moment when it is clicked.
class ShrinkButtonOnClick final : public Component {
 public:
  float animationTime = 0.08f;  // seconds, each way
  float scaleX = 0.8f;
  float scaleY = 0.8f;
  bool animateBack = true;  // false: it stays small for as long as this component lives

  void Started() override;
  void Destroyed() override { GetObject().Scale = {1, 1, 1}; }

  void ScaleDown();
  void ScaleUp();

 private:
  Tween ScaleTo(Vector3 scale);

  Tween scaling;
};

// Turns its object without end, counter-clockwise.
class RotateImage final : public Component {
 public:
  float speed = 10;  // degrees per second

  void Update() override;
};

// Pauses an animator while a widget is scrolled out of sight.
class GraphicAnimatorVisibility final : public Component {
 public:
  Ref<Animator> animator;
  Ref<Widget> graphic;

  void LateUpdate() override { animator->SetEnabled(!graphic->IsCulled()); }
};

// Plays a sound when a control or an animation calls it.
class PlayAudio final : public Component {
 public:
  std::string audioId;

  void Play() const { Play(audioId); }
  static void Play(std::string_view customAudioId);
};

}  // namespace Gavelon
