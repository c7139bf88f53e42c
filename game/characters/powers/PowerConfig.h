#pragma once

#include <map>
#include <string>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

// The ids of the two powers. Texts, sounds and animations call "stop" the bid boom.
inline constexpr char CalculatorPowerId[] = "calculator";
inline constexpr char StopPowerId[] = "stop";

struct PowerCustomValue {
  int ValueInt = 0;
  float ValueNumber = 0;
  std::string ValueString;
};

// A power: the player buys it, takes it into a match and uses it there.
struct PowerConfig {
  std::string id;
  std::string name;
  std::string description;
  std::string currency;  // the balance that counts the player's uses
  std::string targetType;
  int cooldownMs = 0;
  int durationMs = 0;
  int delayMs = 0;
  std::map<std::string, PowerCustomValue> custom;
  int price = 0;  // of one purchase, which brings `amount` uses
  std::string priceType;
  int amount = 0;

  void Init(JsonNode node);
};

class PowerRepository : public EntityRepository<PowerConfig> {};

}  // namespace Gavelon
