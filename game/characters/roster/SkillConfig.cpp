#include "game/characters/roster/SkillConfig.h"

#include <algorithm>

namespace Gavelon {

void SkillLevelProgression::Init(JsonNode node) {
  Level = node["level"].RequireInt();
  Probability = static_cast<float>(node["probability"].RequireNumber());
}

void SkillConfig::Init(JsonNode node) {
  Id = node["id"].Text();
  Name = node["name"].Text();
  Description = node["description"].Text();
  Type = node["type"].Text();
  Category = node["category"].Text();
  Rarity = TextsOf(node["rarity"]);
  LevelProgression = RecordsOf<SkillLevelProgression>(node["levelProgression"]);
  std::ranges::sort(LevelProgression, {}, &SkillLevelProgression::Level);
  if (std::ranges::adjacent_find(LevelProgression, {}, &SkillLevelProgression::Level) != LevelProgression.end())
    node["levelProgression"].Refuse("each level once");
}

const SkillLevelProgression* SkillConfig::GetLevelProgression(int level) const {
  const auto above = std::ranges::upper_bound(LevelProgression, std::max(1, level), {}, &SkillLevelProgression::Level);
  return above == LevelProgression.begin() ? nullptr : &*std::prev(above);
}

}  // namespace Gavelon
