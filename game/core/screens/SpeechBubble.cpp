#include "game/core/screens/SpeechBubble.h"

namespace Gavelon {

const AnimatorController Bobbing{.States = {{.Name = "Bob",
                                             .Length = 0.45,
                                             .Moves = {SlideYFrom(0, 26, Ease::InOutSine)},
                                             .Loop = MoveLoop::BackAndForth}}};

Box& AddSpeechBubble(WidgetParent parent, std::string name, Vector2 speaker) {
  constexpr float border = 5, tailSize = 48;
  constexpr Color paper = Theme::Hex(0xFFFAF0), outline = Theme::Hex(0x4A2A24);  // as in the drawing of the tail
  Box& bubble = AddWidget<Box>(parent, std::move(name));
  bubble.Style = Theme::Surface({paper, paper, outline}, Theme::PanelRadius, border, 8);
  bubble.Style.shine = 0;

  // The tail covers the border where it meets the bubble.
  constexpr float reach = border + 2 - tailSize / 2;
  const bool isBelow = speaker == Anchor::Bottom;
  Image& tail = AddImage(bubble, "Tail", "Hud/bubble-tail").Sized(tailSize, tailSize);
  tail.At(speaker, isBelow ? Vector2{0, reach} : Vector2{reach, 0});
  tail.Pivot = Anchor::Center;
  tail.GetObject().Rotation = isBelow ? 90 : 0;
  return bubble;
}

Image& AddTapCue(Box& bubble) {
  Image& cue = AddImage(bubble, "TapCue", "Pawnshop/arrow").At(Anchor::LowerRight, {-14, -20}).Sized(64, 64);
  cue.GetObject().Add<Animator>(Bobbing);
  return cue;
}

}  // namespace Gavelon
