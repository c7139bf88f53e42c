#pragma once

#include <string>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

// A kind of box in which lots hide their items.
struct BoxConfig {
  std::string Id;
  std::string Archive;  // stem of its model's key

  void Init(JsonNode node) {
    Id = node["id"].Text();
    Archive = node["archive"].Text();
  }
};

class BoxConfigRepository : public EntityRepository<BoxConfig> {};

}  // namespace Gavelon
