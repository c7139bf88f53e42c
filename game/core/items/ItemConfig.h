#pragma once

#include <string>

#include "engine/data/Json.h"
#include "game/Gavelon.h"
#include "game/core/config/EntityRepository.h"

namespace Gavelon {

// An item that can be won, stored and sold.
struct ItemConfig {
  std::string Id;
  std::string Name;
  std::string Thumbnail;        // key of its picture
  std::string Archive;          // stem of its model's key
  int Price = 0;                // in worn condition; see ItemPriceCalculator for the others
  double pawnTimerSeconds = 0;  // how long it takes to sell
  std::string Category;
  std::string Rarity;  // see RarityRepository
  std::string BoxId;

  void Init(JsonNode node);
};

// Rooms and inventories may name items that are newer than this configuration, so an unknown id logs no error.
class ItemRepository : public EntityRepository<ItemConfig> {
 public:
  // An item whose id has no text is shown by its name.
  void ReadSection(JsonNode section);
  const ItemConfig* GetConfig(std::string_view id) const { return FindConfig(id); }
};

}  // namespace Gavelon
