#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// An empty bubble, whose tail points to a speaker on its left.
Box& AddSpeechBubble(WidgetParent parent, std::string name);

}  // namespace Gavelon
