#pragma once

#include <string>
#include <vector>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

struct PawnShopConfig {
  int moreOfferBaseCostHc = 0;
  int bestOfferTimeSpan = 0;
  int bestOfferBaseCostHc = 0;
  int moreOfferTimeSpan = 0;
  int negotiationOvertaxRouletteEnergy = 0;                  // what the first spin costs
  int negotiationOvertaxRouletteRollHc = 0;                  // what each further one costs
  std::vector<float> negotiationOvertaxRouletteMultipliers;  // of the item's price, by sector
  int energyEarned = 0;                                      // by a sale
  int energyMaxAmount = 0;
  int customersOutside = 0;
  int maxCustomersInside = 0;
  int queueReduceTimeSeconds = 0;  // by watching an ad
  int queueFillTimeSpanSeconds = 0;

  void Init(JsonNode node);
};

class PawnShopRepository : public SingleConfigRepository<PawnShopConfig> {};

struct PawnShopCustomersConfig {
  std::string id;
  std::string name;
  std::string customerPhotoPath;  // keys of assets
  std::string customerTemplate;
  std::string asset;
  int minOffer = 0;
  int maxOffer = 0;
  bool bestOffer = false;
  int influence = 0;

  void Init(JsonNode node);
};

class PawnShopCustomersRepository : public EntityRepository<PawnShopCustomersConfig> {};

}  // namespace Gavelon
