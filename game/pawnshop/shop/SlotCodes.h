#pragma once

#include <string_view>

#include "game/pawnshop/shop/PawnShopRecords.h"

// A shelf is stored as a code: its index among all shelves, permanent ones first, plus 1000 if it is a rented one.

namespace Gavelon {

inline constexpr int TemporarySlotIndexOffset = 1000;

constexpr int SlotCodeOf(int index, std::string_view slotType) {
  return slotType == SlotTypes::Temporary ? index + TemporarySlotIndexOffset : index;
}

// Compare shelves by their index: a rented one may also be stored without the offset.
constexpr int NormalizeSlotIndex(int code) {
  return code > TemporarySlotIndexOffset ? code - TemporarySlotIndexOffset : code;
}

}  // namespace Gavelon
