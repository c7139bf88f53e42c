#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "game/core/api/Cached.h"
#include "game/pawnshop/shop/PawnShopRecords.h"
#include "game/pawnshop/shop/PawnShopTimersDAO.h"

namespace KvKit {
class SQLDatabase;
}

namespace Gavelon {

class GameApiClient;

// What is on sale in the pawn shop: the server's list, joined with what only this device knows about each stack. That
// is a row of the client database, such as the shelf on which it lies.
//
// - Every stack gets a shelf of its own, also one that another device has put on sale: see GiveShelves().
// - A timer that can't be read is logged and left out.
class SellTimers : public Cached<std::vector<SellTimerStatus>> {
 public:
  SellTimers(GameApiClient& client, SQLDatabase& clientDatabase);

  // In the last known list; sends no request.
  std::optional<SellTimerStatus> Find(const std::string& timerId) const;

  // From a response to a request that was sent at `sentAt`: the whole list, or one timer of it.
  void PutList(JsonNode list, LogicalTime sentAt);
  std::optional<SellTimerStatus> Read(JsonNode timer) const;

  // Places every stack of the last known list on one of these shelves. It stays where it is, unless another stack lies
  // there or it was a rented shelf that the player no longer has.
  void GiveShelves(int permanentShelves, int rentedShelves);

  // After a request has changed a stack or sold it. The other timers may have changed too, so the list is stale then.
  void Change(const SellTimerStatus& timer);
  void Remove(const std::string& timerId);

 private:
  Task<std::vector<SellTimerStatus>> Download();
  std::vector<SellTimerStatus> ReadList(JsonNode list) const;
  void Save(const SellTimerStatus& timer);

  GameApiClient& api;
  SQLDatabase& database;
  std::map<std::string, PawnShopTimersDAO> rows;  // as in the database
};

}  // namespace Gavelon
