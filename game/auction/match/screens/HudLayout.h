#pragma once

#include "engine/core/Vector.h"
#include "game/Gavelon.h"

// Where the parts of the bidding HUD stand, though they belong to three scenes. The lot lies between the two groups.
//
//   rival        rival        rival       the upper 430 units
//   auctioneer   his speech   (lower on a tall screen)
//
//   zoom         price        emojis      the lower 520 units
//   own panel    bid button   power

namespace Gavelon::HudLayout {

inline constexpr Vector2 PanelSize{340, 176};
inline constexpr float Edge = 16;  // between a panel and the edge of the screen, or the next panel
inline constexpr float TopHeight = 430;
// The auctioneer's balcony hangs on the roof over the lot, which is as far from the middle of each screen.
inline constexpr float RoofOverMiddle = 530;
inline constexpr float BottomHeight = 520;

// The lower group, as offsets from the lower left corner of the screen.
inline constexpr float LowerRow = 32, UpperRow = 268;
inline constexpr float MiddleColumn = 376, MiddleWidth = 488;
inline constexpr Vector2 OwnPanel{Edge, LowerRow + 12};
inline constexpr Vector2 PowerButton{884, LowerRow + 10};  // 180 x 180
inline constexpr Vector2 ZoomButton{Edge + 8, UpperRow};   // 136 x 136

}  // namespace Gavelon::HudLayout
