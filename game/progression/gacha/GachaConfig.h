#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/config/EntityRepository.h"
#include "game/core/config/RewardConfig.h"

namespace Gavelon {

// The key of one of a chest's pictures, such as "Gacha/UI/" + asset + "_icon". A chest that is newer than this version
// of the game looks like the basic one, and the log says what is missing.
std::string ChestPictureKey(std::string_view prefix, std::string_view asset, std::string_view suffix);

// One kind of chest.
struct GachaChestConfig {
  std::string id;
  std::string type;        // "timed" waits in a slot; "pawn", "store" and "instant" are opened at once
  std::string asset;       // stem of its pictures' keys; see IconKey
  std::string assetPopup;  // the same for its info popup
  std::string nameKey;
  int openTimeSeconds = -1;                  // of the timer; -1 when it has none
  std::vector<std::string> rewardQualityId;  // the tables that it draws from; see GachaQualityRepository

  void Init(JsonNode node);
  std::string IconKey() const { return ChestPictureKey("Gacha/UI/", asset, "_icon"); }
};

class GachaRepository : public EntityRepository<GachaChestConfig> {};

struct GachaQualityRewardConfig : RewardConfig {
  float probability = 0;

  void Init(JsonNode node);
};

// A table of rewards, one of which is drawn.
struct GachaQualityConfig {
  std::string id;
  std::vector<GachaQualityRewardConfig> rewards;

  void Init(JsonNode node);
};

class GachaQualityRepository : public EntityRepository<GachaQualityConfig> {};

}  // namespace Gavelon
