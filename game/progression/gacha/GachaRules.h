#pragma once

#include <string>
#include <vector>

#include "game/characters/roster/CharacterConfig.h"
#include "game/progression/gacha/GachaRecords.h"

// The rules of chests: plain functions of records and a time.
//
//   const GachaContents contents = ContentsOf(chest, qualities, characters);
//   for (const auto& [reward, amount] : contents.Prizes) AddIconLabel(row, "Prize", LookOf(reward).Picture, amount);

namespace Gavelon {

// Whether the chest can be opened for free.
bool IsReady(const GachaTimer& timer, DateTime now);

// What opening at once costs, in gems: a share for each minute that has begun. A ready chest costs nothing.
int GetOpenPriceLocked(const GachaChestConfig& chest, double gachaHcPerMinute);
int GetOpenPrice(const GachaTimer& timer, const GachaChestConfig& chest, double gachaHcPerMinute, DateTime now);

// One kind of reward that a chest gives, such as coins or character tokens.
struct GachaPrize {
  RewardConfig Reward;  // an example, for its picture; tokens name no character
  std::string Amount;   // "900 - 3600"; for tokens, powers and avatar items the least: "7"
};

struct GachaContents {
  std::vector<GachaPrize> Prizes;  // coins, gems, tokens, powers and avatar items, as far as the chest has them
  std::string GuaranteeKey;        // the text of the rarity of which it surely has tokens; empty without one
};

GachaContents ContentsOf(const GachaChestConfig& chest, const GachaQualityRepository& qualities,
                         const CharacterRepository& characters);

}  // namespace Gavelon
