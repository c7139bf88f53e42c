#include "game/core/items/ItemConfig.h"

#include "engine/data/Rounding.h"
#include "engine/data/Text.h"

namespace Gavelon {

void ItemConfig::Init(JsonNode node) {
  Id = node["id"].Text();
  Name = node["name"].Text();
  Archive = ToLower(node["archive"].Text());
  Thumbnail = "Items/Textures/" + Archive;
  Price = Floor(node["price"].RequireNumber());
  pawnTimerSeconds = node["pawnTimerSeconds"].Number();
  Category = node["category"].Text();
  Rarity = node["rarity"].Text();
  BoxId = node["boxType"].Text();
}

}  // namespace Gavelon
