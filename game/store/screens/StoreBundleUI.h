#pragma once

#include "game/store/screens/StoreItemUI.h"

namespace Gavelon {

// A wide card with several rewards side by side, for an offer of type "bundle" or "charBundle". The latter also shows
// the character that it sells.
StoreItemUI& AddBundleCard(WidgetParent parent, const StoreItemConfig& offer);

}  // namespace Gavelon
