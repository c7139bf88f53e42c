#pragma once

#include "game/progression/cities/screens/CityPanelUI.h"

namespace Gavelon {

// The widgets and the animation of a city's card. It is as high as its parent, and its photo takes the spare height.
CityPanelUI& AddCityPostcard(WidgetParent parent);

}  // namespace Gavelon
