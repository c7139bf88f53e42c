#pragma once

#include <string>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

struct EmojiConfig {
  std::string id;
  std::string asset;  // its picture is "Emojis/" and this
  std::string name;

  void Init(JsonNode node) {
    id = node["id"].Text();
    asset = node["asset"].Text();
    name = node["name"].Text();
  }
};

class EmojiRepository : public EntityRepository<EmojiConfig> {};

}  // namespace Gavelon
