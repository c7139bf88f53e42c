#include "game/progression/gacha/GachaConfig.h"

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/localization/Localization.h"

namespace Gavelon {

std::string ChestPictureKey(std::string_view prefix, std::string_view asset, std::string_view suffix) {
  const std::string key = Format("{0}{1}{2}", prefix, asset, suffix);
  if (System<Assets>().HasPicture(key)) return key;
  KvDebug::LogError(Format("Failed to load {0} gacha asset: {1}", asset, key));
  return Format("{0}basic{1}", prefix, suffix);
}

void GachaChestConfig::Init(JsonNode node) {
  id = node["id"].Text();
  type = node["type"].Text();
  asset = node["asset"].Text();
  assetPopup = node["assetPopup"].Text();
  nameKey = node["nameKey"].Text();
  if (!Localization::Contains(nameKey)) nameKey = "Chest_basic";  // newer than this version of the game
  if (const JsonNode time = node["openTimeSeconds"]; !time.Text().empty()) openTimeSeconds = time.RequireInt();
  rewardQualityId = TextsOf(node["rewardQuality"]);
}

void GachaQualityRewardConfig::Init(JsonNode node) {
  RewardConfig::Init(node);
  amount = node["amount"].RequireInt();
  probability = static_cast<float>(node["probability"].RequireNumber());
}

void GachaQualityConfig::Init(JsonNode node) {
  id = node["id"].Text();
  rewards = RecordsOf<GachaQualityRewardConfig>(node["rewards"]);
}

}  // namespace Gavelon
