#pragma once

#include <string>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

// One part that an avatar can wear.
struct AvatarItemConfig {
  std::string Id;
  std::string Name;
  std::string Category;  // name of its AvatarSlotCategory
  std::string Asset;     // name of the part, and of its thumbnail
  int Price = 0;         // 0: free
  std::string PriceType;
  int MinimumRank = 0;  // from which it is unlocked; 999: no rank does that

  void Init(JsonNode node) {
    Id = node["id"].Text();
    Name = node["name"].Text();
    Category = node["category"].Text();
    Asset = node["asset"].Text();
    Price = node["price"].Int();
    PriceType = node["priceType"].Text();
    MinimumRank = node["minimumRank"].Int();
  }
};

class AvatarRepository : public EntityRepository<AvatarItemConfig> {};

}  // namespace Gavelon
