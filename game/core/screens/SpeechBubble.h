#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// An empty bubble, whose tail points to a speaker on its left, or below it with Anchor::Bottom.
Box& AddSpeechBubble(WidgetParent parent, std::string name, Vector2 speaker = Anchor::Left);

}  // namespace Gavelon
