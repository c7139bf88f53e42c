#include "game/core/items/ItemConfig.h"

#include "engine/data/Rounding.h"
#include "engine/data/Text.h"
#include "framework/services/localization/Localization.h"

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

void ItemRepository::ReadSection(JsonNode section) {
  EntityRepository::ReadSection(section);
  LocalizationTexts names;
  for (const ItemConfig& item : GetAllConfigs()) names.emplace(item.Id, item.Name);
  for (const std::string& language : Localization::Languages())
    Localization::AddLocalizationStrings({{language, names}});
}

}  // namespace Gavelon
