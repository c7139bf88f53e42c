#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

struct SkillLevelProgression {
  int Level = 0;
  float Probability = 0;  // that the skill works in a match: 0.25 is one in four

  void Init(JsonNode node);
};

// A character's passive skill in a match.
struct SkillConfig {
  std::string Id;
  std::string Name;         // keys of texts
  std::string Description;  // its text has the placeholder "{value}"
  std::string Type;         // one of SkillTypes
  std::string Category;
  std::vector<std::string> Rarity;
  std::vector<SkillLevelProgression> LevelProgression;  // lowest level first

  void Init(JsonNode node);

  // The values of that level, or of the nearest lower level that has some; level 0 counts as 1.
  const SkillLevelProgression* GetLevelProgression(int level) const;
  int GetLastLevel() const { return LevelProgression.empty() ? 0 : LevelProgression.back().Level; }
};

struct SkillTypes {
  static constexpr std::string_view XRAY = "xray";
  static constexpr std::string_view HIGHLIGHT = "highlight";
  static constexpr std::string_view PIMPMYBID = "pimpmybid";
};

class SkillRepository : public EntityRepository<SkillConfig> {};

}  // namespace Gavelon
