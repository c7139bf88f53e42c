#include "game/auction/hud/screens/SpeechBubble.h"

namespace Gavelon {

Box& AddSpeechBubble(WidgetParent parent, std::string name) {
  constexpr float border = 5, tailSize = 48;
  constexpr Color paper = Theme::Hex(0xFFFAF0), outline = Theme::Hex(0x4A2A24);  // as in the drawing of the tail
  Box& bubble = AddWidget<Box>(parent, std::move(name));
  bubble.Style = Theme::Surface({paper, paper, outline}, Theme::PanelRadius, border, 8);
  bubble.Style.shine = 0;

  // The tail covers the border where it meets the bubble.
  AddImage(bubble, "Tail", "Hud/bubble-tail").Sized(tailSize, tailSize).At(Anchor::Left, {border + 2 - tailSize, 0});
  return bubble;
}

}  // namespace Gavelon
