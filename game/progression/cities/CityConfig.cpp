#include "game/progression/cities/CityConfig.h"

#include "engine/data/Format.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/constants/AssetConstants.h"
#include "game/progression/events/EventsConfig.h"

namespace Gavelon {

void EntryCostConfig::Init(JsonNode node) {
  entryId = node["entryId"].Text();
  entryType = node["entryType"].Text();
  amount = node["amount"].RequireInt();
}

void CityConfig::Init(JsonNode node) {
  Id = node["id"].Text();
  Name = node["name"].Text();
  MinimumMoney = node["minimumMoney"].Int();
  MaximumMoney = node["maximumMoney"].Int();
  for (JsonNode trophies : node["trophyRewards"].Items()) TrophyRewards.push_back(trophies.Int());
  AvailableItems = TextsOf(node["availableItems"]);
  Asset = node["asset"].Text();
  CityPhoto = "Background/" + Asset;
  CityBadge = "Badge/" + Asset;
  const std::string prefab = node["prefab"].Text(), skybox = node["skybox"].Text();
  StoragePrefab = prefab.empty() ? DefaultAssets::Storage : "Storage/" + prefab;
  StorageSkybox = skybox.empty() ? DefaultAssets::Skybox : "Skybox/" + skybox;
  ProfitMarginMinimum = node["profitMarginMinimum"].Int();
  ProfitMarginMaximum = node["profitMarginMaximum"].Int();
  EntryCost = RecordsOf<EntryCostConfig>(node["entry"]);
}

const CityConfig* CityRepository::GetConfig(std::string_view id) const {
  if (const CityConfig* city = FindConfig(id)) return city;
  const EventsConfig* event = GameServices::GetService<EventsRepository>().GetConfig(id);
  if (!event) KvDebug::LogError(Format("Invalid City or Event Id! {0}", id));
  return event;
}

const CityConfig* CityRepository::FindCityOrEvent(std::string_view id) const {
  const CityConfig* city = FindConfig(id);
  return city ? city : GameServices::GetService<EventsRepository>().FindConfig(id);
}

}  // namespace Gavelon
