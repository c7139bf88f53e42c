#pragma once

#include <vector>

#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

class LobbyController;

// Something that the lobby presents when it opens, such as the trophies of the last match. The steps run one after the
// other at every entry, while the lobby's buttons are locked.
//
// - A step decides for itself whether it has anything to show. If so, it calls `lobby->DisableLobbyLoading()` first.
// - It asks the server through `lobby->patience`, so that no silent service keeps the buttons locked.
// - A step that throws is logged and ends the sequence; the buttons are unlocked all the same.
struct EntryStep {
  const char* Name;  // for the log
  Task<> (*Run)(Ref<LobbyController> lobby);
};

std::vector<EntryStep> LobbyEntrySteps();

// For a league season that ends while the lobby is open.
std::vector<EntryStep> SeasonEndSteps();

// For a payment that arrives while the lobby is open.
std::vector<EntryStep> LatePurchaseSteps();

// Reports the player's new gifts to the server as shown, and shows the one with the first powers. No rule gives a gift
// so far, so this isn't in the list of entry steps, but it would fit there.
Task<> TriggerGiveGifts(Ref<LobbyController> lobby);

}  // namespace Gavelon
