#pragma once

#include <map>
#include <string>
#include <utility>

#include "engine/data/Random.h"
#include "localservices/configuration/Content.h"
#include "localservices/rooms/AuctionState.h"
#include "localservices/rooms/Figures.h"

namespace LocalServices {

inline constexpr std::string_view CalculatorPower = "calculator";
inline constexpr std::string_view StopPower = "stop";

struct PowerUse {
  std::string User;  // a session id, like the target
  std::string PowerId;
  std::string Target = {};  // only "stop" has one
};

// The powers and effects of a match's players. Nothing of it outlasts a lot.
class Powers {
 public:
  Powers(Engine::OrderedMap<PlayerState>& all, const Content& content) : players(all), configs(content["powers"]) {}

  // Does nothing when the user lacks the power, when it is used up or resting, or when the target doesn't fit.
  void Use(const PowerUse& use, int lotValue, Time now, Random& random);

  Time NextExpiry() const;
  // Ends the effect that expires next, and returns the session id of the player who had it.
  std::string ExpireNext();
  // Ends all effects and cooldowns.
  void Reset();

 private:
  const EffectState* NextToExpire() const;
  PlayerState* TargetOf(const PowerUse& use);

  Engine::OrderedMap<PlayerState>& players;
  JsonNode configs;
  std::map<std::pair<std::string, std::string>, Time> restsUntil;  // by user and power
};

}  // namespace LocalServices
