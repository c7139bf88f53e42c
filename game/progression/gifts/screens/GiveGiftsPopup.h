#pragma once

#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"
#include "game/progression/gifts/GiftConfig.h"

namespace Gavelon {

class LobbyController;

// The record of the popup "PopUpGiveGifts".
struct OnGiveGiftsOpenedSignal {
  GiftConfig giftConfig;
};
void BuildGiveGiftsPopup(Object& root);

// Reports the player's new gifts to the server as shown, and shows the one with the first powers. No rule gives a gift
// so far, so this isn't in the list of the lobby's entry steps, but it would fit there.
Task<> TriggerGiveGifts(Ref<LobbyController> lobby);

}  // namespace Gavelon
