#pragma once

#include <string>

#include "game/core/config/RewardConfig.h"

namespace Gavelon {

// How a reward is shown, wherever it comes from: a level, a chest, an offer or a league.
//
//   const RewardLook look = LookOf(reward);
//   if (look.IsShown()) AddIconLabel(row, "Reward", look.Picture, look.Amount);
struct RewardLook {
  std::string Picture = {};  // the key of a picture
  std::string Amount = {};   // "$500", "2x" or "15"; empty for what is owned only once, such as a city
  std::string NameKey = {};  // the key of a text; empty for balances

  bool IsShown() const { return !Picture.empty(); }
};

// A reward isn't shown if it has no picture, such as "pawnGachaLevel", or if the configuration doesn't know its id. An
// unknown chest or token still shows its amount, with a general picture.
RewardLook LookOf(const RewardConfig& reward);

}  // namespace Gavelon
