#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Ref.h"
#include "game/auction/room/IAuctionRoom.h"

namespace Gavelon {

// What the end of a match needs from its room, taken when the rewards have been sent.
struct CachedRoom {
  PlayerData localPlayerData;
  int localPlayerTrophiesAmount = 0;  // earned in this match
  bool didLocalPlayerRankedUp = false;
  int newLocalPlayerRank = 0;
  std::vector<std::optional<PlayerData>> lotOwners;  // by lot; none for a lot that nobody has bought

  // The indexes of the local player's lots in the order of collecting: the last one first.
  std::vector<int> WonLots() const;
};

CachedRoom CacheRoomData(const IAuctionRoom& room);

// Remembers the room's id for the haul's analytics, and the place in an event for the lobby.
void PersistLastAuctionData(const IAuctionRoom& room);

// Tells the models what the server has settled: the trophies that are yet to be animated, a new rank, and that the
// inventory, the balances and the chests have changed. The task belongs to `owner`.
Task<> UpdatePlayerProgression(Ref<Owner> owner, CachedRoom cachedRoom);

}  // namespace Gavelon
