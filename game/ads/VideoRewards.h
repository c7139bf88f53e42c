#pragma once

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

class CurrencyModel;
class GameApiClient;

// The coins that a player who can't afford a match earns with a video.
class VideoRewards : public Owner {
 public:
  VideoRewards(GameApiClient& client, CurrencyModel& balances) : api(client), currencyModel(balances) {}

  // Shows a rewarded video, claims its coins and sends the new balances to the top bar. Returns whether the video was
  // watched. If none is ready, it requests one for the next call. A claim that fails opens the router, and the loading
  // sequence repeats it.
  Task<bool> WatchVideoForCoins();

 private:
  GameApiClient& api;
  CurrencyModel& currencyModel;
};

}  // namespace Gavelon
