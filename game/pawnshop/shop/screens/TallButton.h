#pragma once

#include <string>
#include <string_view>

#include "engine/ui/Widgets.h"
#include "game/Gavelon.h"

// The buttons of the pawn shop's counter, tablet and wheel. They have room for a line or a picture with their caption,
// and shrink for a moment when they are tapped.
//
//   Button& deal = AddTallButton(tablet, "Accept", Localized("PawnShopAcceptButton"), ButtonKind::Primary);
//   AddButtonLine(deal, "energy", "+1");                      // below the caption
//   AddButtonPicture(shelvesButton, "Pawnshop/stocked-shelf");      // above it

namespace Gavelon {

Button& AddTallButton(WidgetParent parent, std::string name, const LabelText& caption, ButtonKind kind);
IconLabel& AddButtonLine(Button& button, std::string_view pictureKey, const LabelText& text);
Image& AddButtonPicture(Button& button, std::string_view pictureKey);

}  // namespace Gavelon
