#pragma once

#include <string>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

// A category of the catalog.
struct CategoryConfig {
  std::string Id;
  std::string Asset;       // key of its picture
  std::string LocaleName;  // key of its name

  void Init(JsonNode node) {
    Id = node["id"].Text();
    Asset = "CategoriesThumbnails/" + node["asset"].Text();
    LocaleName = node["name"].Text();
  }
};

class CategoryConfigRepository : public EntityRepository<CategoryConfig> {};

}  // namespace Gavelon
