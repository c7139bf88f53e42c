#pragma once

#include "engine/core/Object.h"
#include "game/Gavelon.h"
#include "game/progression/gifts/GiftConfig.h"

namespace Gavelon {

// The record of the popup "PopUpGiveGifts".
struct OnGiveGiftsOpenedSignal {
  GiftConfig giftConfig;
};
void BuildGiveGiftsPopup(Object& root);

}  // namespace Gavelon
