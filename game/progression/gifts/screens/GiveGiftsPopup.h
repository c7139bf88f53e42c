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

// Reports the player's new gifts to the server as shown, and shows the one with the first powers. It has the form of an
// entry step of the lobby, but isn't one yet.
Task<> TriggerGiveGifts(Ref<LobbyController> lobby);

}  // namespace Gavelon
