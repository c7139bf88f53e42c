#pragma once

#include "engine/data/Json.h"
#include "game/Gavelon.h"
#include "game/core/api/Moment.h"

// What the whole game may want to know about its calls. Answers come parsed: who listens reads its own part of the
// tree. `asked` is when the question went out: what it says may be older than what has happened since.

namespace Gavelon {

struct RequiredUpdateSignal {};
struct ServerMaintenanceSignal {};

// A call has failed and is tried again, until the second signal tells how it ended. A server that turns out to be in
// maintenance, or to want another version, ends it without that signal: the router takes over.
struct TryingToReconnectSignal {};
struct ReconnectionFinishedSignal {
  bool status = false;  // the call has succeeded
};

// The answer of GET /me: profile, balances, items.
struct GetProfileResponseSignal {
  JsonDocument message;
  Moment asked = Moment::Now();
};

// The answer to a purchase, a sale or a claim: the new balances ("currencies"), the new items ("storage"), or both.
struct InventoryAndCurrenciesSignal {
  JsonDocument message;
  Moment asked = Moment::Now();
};

}  // namespace Gavelon
