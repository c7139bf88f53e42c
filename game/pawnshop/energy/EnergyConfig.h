#pragma once

#include <string>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

// A pack of energy that can be bought.
struct EnergyConfig {
  std::string id;
  int price = 0;
  std::string priceType;
  int amount = 0;

  void Init(JsonNode node) {
    id = node["id"].Text();
    price = node["price"].Int();
    priceType = node["priceType"].Text();
    amount = node["amount"].Int();
  }
};

class EnergyRepository : public EntityRepository<EnergyConfig> {};

}  // namespace Gavelon
