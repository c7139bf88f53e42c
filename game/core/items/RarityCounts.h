#pragma once

#include <string>
#include <string_view>

#include "engine/data/Format.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Items by rarity, as the analytics of a match count them. Any other rarity counts as nothing.
struct RarityCounts {
  void Add(std::string_view rarity, int count = 1) {
    if (rarity == "Common") Common += count;
    if (rarity == "Rare") Rare += count;
    if (rarity == "Epic") Epic += count;
  }
  int Total() const { return Common + Rare + Epic; }
  std::string Text() const { return Format("{0},{1},{2}", Common, Rare, Epic); }

  int Common = 0, Rare = 0, Epic = 0;
};

}  // namespace Gavelon
