#include "game/progression/gacha/GachaConfig.h"

namespace Gavelon {

void GachaChestConfig::Init(JsonNode node) {
  id = node["id"].Text();
  type = node["type"].Text();
  asset = node["asset"].Text();
  assetPopup = node["assetPopup"].Text();
  nameKey = node["nameKey"].Text();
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
