#include "game/characters/roster/CharacterConfig.h"

#include <algorithm>

namespace Gavelon {

void CharacterLevelProgression::Init(JsonNode node) {
  level = node["level"].RequireInt();
  tokens = node["tokens"].RequireInt();
  softCurrency = node["softCurrency"].RequireInt();
}

void CharacterConfig::Init(JsonNode node) {
  const std::string asset = node["asset"].Text();
  Id = node["id"].Text();
  Name = node["name"].Text();
  Description = node["description"].Text();
  FullPhoto = "Characters/Full/" + asset;
  PortraitPhoto = "Characters/Portrait/" + asset;
  TokenPhoto = "Characters/Tokens/" + asset;
  Skills = TextsOf(node["skills"]);
  LevelProgression = RecordsOf<CharacterLevelProgression>(node["levelProgression"]);
  std::ranges::stable_sort(LevelProgression, {}, &CharacterLevelProgression::level);
  Rarity = node["rarity"].Text();
}

const CharacterLevelProgression* CharacterConfig::GetLevelProgression(int level) const {
  const auto found = std::ranges::find(LevelProgression, level, &CharacterLevelProgression::level);
  return found == LevelProgression.end() ? nullptr : &*found;
}

}  // namespace Gavelon
