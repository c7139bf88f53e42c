#pragma once

#include "engine/ui/Widgets.h"
#include "game/pawnshop/catalog/Catalog.h"

namespace Gavelon {

// Of the album's items, and of its tiles on the smallest screen: three in a row, and four rows.
inline constexpr Vector2 AlbumCellSize{292, 308};

// An item's place in the album: in colour when it has been collected, grey when it can be found, and otherwise an empty
// frame with the badge of its city. A tap on the first two opens "CatalogItemUI".
void AddCategoryItemButton(WidgetParent grid, const CatalogItem& item);

void BuildCatalogItemPopup(Object& root);

}  // namespace Gavelon
