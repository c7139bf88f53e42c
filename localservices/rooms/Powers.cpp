/*
 * Applies powers as timed effects on the players of a match. Use() checks the use, sets the
 * cooldown and puts the effect on its target; NextExpiry() and ExpireNext() then let the caller
 * end effects in order of time. Effects live in the players' state, while the end of each rest is
 * kept apart in restsUntil.
 */
#include "localservices/rooms/Powers.h"

namespace LocalServices {

static int Estimate(int value, JsonNode calculator, Random& random) {
  int percent = 0;
  for (const JsonNode custom : calculator["custom"].Items())
    if (custom["key"].Text() == "errorPercent") percent = custom["valueInt"].Int();
  // Multiplied in 64 bits, as value times percent may not fit an int. A value of 250 at 10 percent
  // gives an error of 25; without an errorPercent it is 0.
  const auto error = static_cast<int>(std::int64_t{value} * percent / 100);
  return value + random.Int(-error, error + 1);
}

PlayerState* Powers::TargetOf(const PowerUse& use) {
  if (use.PowerId != StopPower) return players.Find(use.User);
  PlayerState* rival = players.Find(use.Target);
  // A rival under any effect can't be stopped, so stops don't pile up.
  return rival && use.Target != use.User && rival->effects.empty() ? rival : nullptr;
}

void Powers::Use(const PowerUse& use, int lotValue, Time now, Random& random) {
  PowerState* power = players[use.User].powers.Find(use.PowerId);
  PlayerState* target = TargetOf(use);
  if (!power || power->amount <= 0 || !target) return;
  // A first use is entered as rested since now and so passes the next check.
  Time& rest = restsUntil.try_emplace({use.User, use.PowerId}, now).first->second;
  if (now < rest) return;

  const JsonNode config = Find(configs, use.PowerId);
  const Time effectEnd = now + Time(config["durationMs"].RequireInt());
  const Time cooldownEnd = effectEnd + Time(config["cooldownMs"].RequireInt());
  // The player is shown the full cooldown, but the power works again slightly earlier. With 5 s of
  // effect, 45 s of cooldown and 1 s of grace, it shows 50 s and rests for 49.
  rest = cooldownEnd - Figures::CooldownGrace;
  power->expiration = cooldownEnd.count();
  --power->amount;
  target->effects[use.PowerId] = {.id = use.PowerId,
                                  .owner = use.User,
                                  .target = target->id,
                                  .expiration = effectEnd.count(),
                                  .valueInt = use.PowerId == CalculatorPower ? Estimate(lotValue, config, random) : 0};
}

const EffectState* Powers::NextToExpire() const {
  const EffectState* next = nullptr;
  for (const auto& [id, player] : players)
    for (const auto& [power, effect] : player.effects)
      if (!next || effect.expiration < next->expiration) next = &effect;
  return next;
}

Time Powers::NextExpiry() const {
  const EffectState* next = NextToExpire();
  return next ? Time(next->expiration) : Never;
}

std::string Powers::ExpireNext() {
  // Needs at least one effect, so ask NextExpiry() first. It is copied because the erasure
  // destroys the original, whose target is still returned.
  const EffectState effect = *NextToExpire();
  players[effect.target].effects.erase(effect.id);
  return effect.target;
}

void Powers::Reset() {
  for (auto& [id, player] : players) player.effects.clear();
  restsUntil.clear();
}

}  // namespace LocalServices
