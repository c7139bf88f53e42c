#pragma once

#include <string>
#include <string_view>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

struct RarityConfig {
  std::string id;
  int pawnStackAmount = 0;
  float auctionInspectTimeSeconds = 0;
  int sellTrophies = 0;
  int sellTrophiesProfitByPct = 0;  // for each percent that a sale brings above the item's price

  void Init(JsonNode node) {
    id = node["id"].Text();
    pawnStackAmount = node["pawnStackAmount"].Int();
    auctionInspectTimeSeconds = static_cast<float>(node["auctionInspectTimeSeconds"].Number());
    sellTrophies = node["sellTrophies"].Int();
    sellTrophiesProfitByPct = node["sellTrophiesProfitByPct"].Int();
  }
};

class RarityRepository : public EntityRepository<RarityConfig> {};

struct RarityTypes {
  static constexpr std::string_view Common = "Common";
  static constexpr std::string_view Rare = "Rare";
  static constexpr std::string_view Epic = "Epic";
  static constexpr std::string_view Legendary = "Legendary";

  // 0 for common to 3 for legendary, in any letter case; 0 for an unknown rarity.
  static int GetPriority(std::string_view rarity);
};

}  // namespace Gavelon
