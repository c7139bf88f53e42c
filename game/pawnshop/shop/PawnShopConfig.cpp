/*
 * Fills the pawn shop's and its customers' settings from JSON, key by key. Init expects a fresh
 * object, because the multipliers are appended to the list while the other fields are overwritten.
 */
#include "game/pawnshop/shop/PawnShopConfig.h"

namespace Gavelon {

void PawnShopConfig::Init(JsonNode node) {
  moreOfferBaseCostHc = node["moreOfferBaseCostHc"].Int();
  bestOfferTimeSpan = node["bestOfferTimeSpan"].Int();
  bestOfferBaseCostHc = node["bestOfferBaseCostHc"].Int();
  moreOfferTimeSpan = node["moreOfferTimeSpan"].Int();
  negotiationOvertaxRouletteEnergy = node["negotiationOvertaxRouletteEnergy"].Int();
  negotiationOvertaxRouletteRollHc = node["negotiationOvertaxRouletteRollHc"].Int();
  for (JsonNode sector : node["negotiationOvertaxRouletteMultipliers"].Items()) {
    // A sector that ReadNumber leaves untouched keeps 1, the plain list price. The float matters
    // to SectorValues, where 1.2f times 100 lies just above 120 and becomes 121.
    double multiplier = 1;
    ReadNumber(sector, multiplier);
    negotiationOvertaxRouletteMultipliers.push_back(static_cast<float>(multiplier));
  }
  energyEarned = node["energyEarned"].Int();
  energyMaxAmount = node["energyMaxAmount"].Int();
  customersOutside = node["customersOutside"].Int();
  maxCustomersInside = node["maxCustomersInside"].Int();
  queueReduceTimeSeconds = node["queueReduceTimeSeconds"].Int();
  queueFillTimeSpanSeconds = node["queueFillTimeSpanSeconds"].Int();
}

void PawnShopCustomersConfig::Init(JsonNode node) {
  id = node["id"].Text();
  name = node["name"].Text();
  asset = node["asset"].Text();
  // Both keys are built from the asset, so it has to be read first: "customer02" gives
  // "Customers/customer02" and "Customers/Prefabs/customer02".
  customerPhotoPath = "Customers/" + asset;
  customerTemplate = "Customers/Prefabs/" + asset;
  minOffer = node["minOffer"].Int();
  maxOffer = node["maxOffer"].Int();
  bestOffer = node["bestOffer"].Bool();
  influence = node["influence"].Int();
}

}  // namespace Gavelon
