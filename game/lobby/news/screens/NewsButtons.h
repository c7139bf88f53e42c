#pragma once

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The lobby's buttons for the news and for a survey. Each is hidden while there is none for the player.
void AddNewsButton(WidgetParent column);
void AddSurveyButton(WidgetParent column);

}  // namespace Gavelon
