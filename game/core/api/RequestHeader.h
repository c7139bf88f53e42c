#pragma once

#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/net/Http.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The headers that every game server needs: the game's version, the user's id and the ID tokens. Call it for each
// request, because tokens expire and players change.
//
// Throws a RequestFailureException with status 0 when there is no game user, or no token for the game user. The token
// of the cross-app user may be missing.
Task<std::vector<HttpHeader>> GetRequestHeader();

// The A/B test group whose configuration this player gets, fit for a header. Empty for most players, and when the
// remote value is too long.
std::string GetGameConfigGroup();

}  // namespace Gavelon
