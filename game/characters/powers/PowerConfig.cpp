#include "game/characters/powers/PowerConfig.h"

namespace Gavelon {

static std::map<std::string, PowerCustomValue> ReadCustomValues(JsonNode list) {
  std::map<std::string, PowerCustomValue> values;
  for (JsonNode node : list.Items()) {
    PowerCustomValue value{node["valueInt"].Int(), static_cast<float>(node["valueNumber"].Number()),
                           node["valueString"].Text()};
    if (!values.try_emplace(node["key"].Text(), std::move(value)).second) node["key"].Refuse("a key of its own");
  }
  return values;
}

void PowerConfig::Init(JsonNode node) {
  id = node["id"].Text();
  name = node["name"].Text();
  description = node["description"].Text();
  currency = node["currency"].Text();
  targetType = node["targetType"].Text();
  cooldownMs = node["cooldownMs"].Int();
  durationMs = node["durationMs"].Int();
  delayMs = node["delayMs"].Int();
  custom = ReadCustomValues(node["custom"]);
  price = node["price"].Int();
  priceType = node["priceType"].Text();
  amount = node["amount"].Int();
}

}  // namespace Gavelon
