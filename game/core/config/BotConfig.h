/*
 * Holds the computer opponents' names; Init() replaces the whole list, so reading a new
 * configuration leaves no old names.
 */
#pragma once

#include <string>
#include <vector>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

struct BotConfig {
  std::vector<std::string> names;  // of the computer opponents

  void Init(JsonNode node) { names = TextsOf(node["names"]); }
};

class BotConfigRepository : public SingleConfigRepository<BotConfig> {};

}  // namespace Gavelon
