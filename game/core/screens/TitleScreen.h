#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Adds the backdrop of all start-up scenes: the storage yard and the game's name. The yard is centred on a screen of
// any shape, and ends this far below the middle. Panels stay below it.
inline constexpr float YardBelowMiddle = 190;
void AddTitleScreen(WidgetParent root);

// Like AddPopup, but low, wide and undimmed, so that the yard stays whole above it.
Stack& AddPopupBelowYard(WidgetParent root, const LabelText& title);
// Adds a picture with a text beside it, since such a popup has no room for one above the other.
Label& AddIllustratedMessage(WidgetParent panel, std::string_view pictureKey, const LabelText& text);

}  // namespace Gavelon
