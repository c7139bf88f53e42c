#pragma once

#include "engine/motion/Animator.h"
#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// An empty bubble, whose tail points to a speaker on its left, or below it with Anchor::Bottom.
Box& AddSpeechBubble(WidgetParent parent, std::string name, Vector2 speaker = Anchor::Left);
// A bobbing arrow in the bubble's corner: any tap goes on.
Image& AddTapCue(Box& bubble);
// The motion of whatever points at something.
extern const AnimatorController Bobbing;

}  // namespace Gavelon
