/*
 * Ranks a rarity's name by its place in a fixed list.
 */
#include "game/core/config/RarityConfig.h"

#include "engine/data/Text.h"

namespace Gavelon {

int RarityTypes::GetPriority(std::string_view rarity) {
  int priority = 0;
  // The order of this list is the ranking: "epic" passes two entries and returns 2.
  for (std::string_view known : {Common, Rare, Epic, Legendary}) {
    if (EqualsIgnoreCase(rarity, known)) return priority;
    ++priority;
  }
  return 0;
}

}  // namespace Gavelon
