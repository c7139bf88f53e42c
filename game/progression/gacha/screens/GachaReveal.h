#pragma once

#include <limits>
#include <optional>
#include <string>

#include "engine/core/Task.h"
#include "framework/core/async/Patience.h"
#include "game/progression/gacha/GachaRecords.h"

namespace Gavelon {

// Plays the reveal of an opened chest over whatever is open, and ends when it has gone. Reveals take turns. One that is
// cut off, or cancelled by the router, comes again when the lobby opens.
Task<> RevealChest(GachaOpenResponse opened);

// The same for a chest that the server is opening. Without a response in time the result is empty; the reveal then
// comes when the response does, if the same screen is still open.
Task<std::optional<GachaOpenResponse>> RevealChestSoon(Ref<Patience> patience,
                                                       Task<std::optional<GachaOpenResponse>> opening);

// Reveals the chest when the popup has gone, also if the player has closed it before the response.
void RevealChestAfter(Ref<Owner> popup, Task<std::optional<GachaOpenResponse>> opening);

// Opens and reveals the player's counted chests with this id, one after the other. Returns how many the player has
// seen. The first that can't be opened ends it, and the lobby opens the rest at its next entry. The log names the
// screen.
Task<int> OpenAndRevealChests(Ref<Patience> patience, std::string screen, std::string chestId,
                              int atMost = std::numeric_limits<int>::max());

}  // namespace Gavelon
