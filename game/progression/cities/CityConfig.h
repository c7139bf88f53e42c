#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

// What entering costs: an amount of the balance `entryId` ("softCurrency", "hardCurrency", "rank").
struct EntryCostConfig {
  std::string entryId;
  std::string entryType;
  int amount = 0;

  void Init(JsonNode node);
};

// A city, in which auctions take place.
struct CityConfig {
  std::string Id;
  std::string Name;      // for logs; the player reads the text whose key is the id
  int MinimumMoney = 0;  // what the player must hold besides the entry fee
  int MaximumMoney = 0;
  std::vector<int> TrophyRewards;           // by place
  std::vector<std::string> AvailableItems;  // ids of what its lots can hold
  std::string Asset;
  std::string CityPhoto;  // keys of assets
  std::string CityBadge;
  std::string StoragePrefab;
  std::string StorageSkybox;
  int ProfitMarginMinimum = 0;
  int ProfitMarginMaximum = 0;
  std::vector<EntryCostConfig> EntryCost;  // the first one's amount is the entry fee

  void Init(JsonNode node);
};

class CityRepository : public EntityRepository<CityConfig> {
 public:
  // A city or an event: matches take place in both. GetConfig logs an error if there is neither.
  const CityConfig* GetConfig(std::string_view id) const;
  const CityConfig* FindCityOrEvent(std::string_view id) const;
};

}  // namespace Gavelon
