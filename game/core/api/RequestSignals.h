#pragma once

#include <string>

#include "engine/data/Json.h"
#include "game/Gavelon.h"
#include "game/core/api/LogicalTime.h"

// Signals about calls to the game services. Responses arrive parsed, and each listener reads its own part. `sentAt` is
// when the request was sent: pass it to Cached::Put(), which keeps a late response from counting as fresh.

namespace Gavelon {

// A call has failed and is being retried, or a match has lost its connection and is being rejoined, until
// ReconnectionFinishedSignal reports the outcome. Maintenance or a required update ends the retries without that
// signal: the router takes over.
struct TryingToReconnectSignal {};
struct ReconnectionFinishedSignal {
  bool status = false;  // the call, or the rejoin, has succeeded
};

// The response of GET /me: profile, balances, items.
struct GetProfileResponseSignal {
  JsonDocument message;
  LogicalTime sentAt = LogicalTime::Now();
};

// The response to a purchase, a sale or a claim: the new balances ("currencies"), the new items ("storage"), or both.
struct InventoryAndCurrenciesSignal {
  JsonDocument message;
  LogicalTime sentAt = LogicalTime::Now();
  std::string source = {};  // the transaction's name in the analytics
};

// A transaction or a settled match may have changed the balances, items, chests and characters, and no response says
// reliably what they are now.
struct InvalidateInventoryAndCurrenciesSignal {};

// Loading has found another game user than the one whose data is on this device, after a login or a logout. Listeners
// drop what they hold of the previous user, in memory and on disk, and ignore responses that are still on their way.
// When the game is killed before all listeners have returned, the next start repeats the signal.
struct GameUserChangedSignal {
  std::string previousUser;  // empty when earlier builds have stored none
  // The previous user was a guest, and so can never log in again: what they are still owed is the next player's. Every
  // other user may come back. A guest who has linked an account is no longer one.
  bool hasPreviousEnded = false;
};

}  // namespace Gavelon
