#pragma once

#include <string>

#include "game/core/config/EntityRepository.h"

namespace Gavelon {

// The tunables of the whole game.
struct GameConfig {
  double OldPriceModifier = 1;  // what an old item is worth, as a share of its price
  double NewPriceModifier = 1;
  double PawnTimerReductionMinutes = 0;
  int EmojiCooldownMs = 0;
  int EmojiExibitionMs = 0;
  int MaxTemporarySlotsAmount = 0;
  int InspectDuration = 0;
  int PawnDirectSaleMaxAmount = 0;
  int PawnDirectSaleMinAmount = 0;
  int PawnDirectSaleCooldownSecs = 0;
  double PawnDirectSaleModifier = 0;
  std::string PawnDirectSaleProductId;
  double GachaHcPerMinute = 0;
  int GachaSlots = 0;

  void Init(JsonNode node);
};

class GameConfigRepository : public SingleConfigRepository<GameConfig> {};

}  // namespace Gavelon
