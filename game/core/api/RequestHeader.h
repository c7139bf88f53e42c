#pragma once

#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/net/Http.h"
#include "game/Gavelon.h"

namespace Gavelon {

// What a game server wants to know of every caller: the game's version, and who is playing, with proof. Each request
// asks anew, because tokens expire and players change.
//
// Fails with a RequestFailureException without a status when there is no proof.
Task<std::vector<HttpHeader>> GetRequestHeader();

// The A/B test group whose configuration this player gets, fit for a header. Empty for most players, and when the
// remote value is too long.
std::string GetGameConfigGroup();

}  // namespace Gavelon
