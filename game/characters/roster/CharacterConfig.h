#pragma once

#include <string>
#include <vector>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

// What reaching a level costs. Level 1 is the character itself.
struct CharacterLevelProgression {
  int level = 0;
  int tokens = 0;
  int softCurrency = 0;

  void Init(JsonNode node);
};

struct CharacterConfig {
  std::string Id;
  std::string Name;  // keys of texts
  std::string Description;
  std::string FullPhoto;  // keys of pictures
  std::string PortraitPhoto;
  std::string TokenPhoto;
  std::vector<std::string> Skills;                          // see SkillRepository
  std::vector<CharacterLevelProgression> LevelProgression;  // lowest level first
  std::string Rarity;

  void Init(JsonNode node);

  // What reaching this level costs. Null if there is no such level.
  const CharacterLevelProgression* GetLevelProgression(int level) const;
  int GetLastLevel() const { return LevelProgression.empty() ? 0 : LevelProgression.back().level; }
};

class CharacterRepository : public EntityRepository<CharacterConfig> {};

}  // namespace Gavelon
