/*
 * Loads players from their JSON records on first access and writes back those whose text has
 * changed. Find upgrades a loaded record and then adjusts it to the clock, and the other lookups
 * build on it. Save compares each player with the text that was read, so it has to run after the
 * last change.
 */
#include "localservices/Players.h"

#include <stdexcept>
#include <utility>

#include "engine/data/Record.h"
#include "localservices/Refusal.h"
#include "localservices/RequestLog.h"
#include "localservices/Transaction.h"

namespace LocalServices {

void Players::CreateTable(Sqlite& database) {
  database.Run("create table if not exists Player (id text primary key, record text)");
}

Player* Players::Find(const std::string& id) {
  if (const auto found = loaded.find(id); found != loaded.end()) return &found->second.player;
  const auto record = database.ReadFirst<std::string>("select record from Player where id = ?", id);
  if (!record) return nullptr;
  // The text is kept as it was before the upgrades, so their changes are saved too.
  Player& player = (loaded[id] = {FromJson<Player>(*record), *record}).player;
  Upgrade(player);
  FollowClock(player, transaction.Now);
  return &player;
}

Player& Players::Get(const std::string& id) {
  if (Player* player = Find(id)) return *player;
  throw Refusal(40400, "This user has no profile yet");
}

Player& Players::GetOrCreate(const std::string& id) {
  if (Player* player = Find(id)) return *player;
  Player player = NewPlayer(id, transaction);
  // Marks all upgrades as done; otherwise the next load would grant their rewards again.
  player.version = upgrades.size();
  return (loaded[id] = {std::move(player), {}}).player;
}

// With 4 upgrades, a record of version 2 gets those at positions 2 and 3 and ends at version 4.
void Players::Upgrade(Player& player) const {
  // Saving such a player would drop the members that this build doesn't know.
  if (player.version > upgrades.size()) throw std::runtime_error("The player was stored by a newer build");
  while (player.version < upgrades.size()) upgrades[player.version++](player, transaction);
}

std::map<std::string, std::string> Players::Save() {
  std::map<std::string, std::string> changes;
  for (auto& [id, entry] : loaded) {
    // Compared before savedAt is set, or every loaded player would count as changed.
    const std::string record = ToJson(entry.player);
    if (record == entry.record) continue;
    entry.player.savedAt = transaction.Now;
    database.Run("insert or replace into Player values (?, ?)", id, ToJson(entry.player));
    changes[id] = entry.record.empty() ? "a new player" : Changes(JsonDocument(entry.record), JsonDocument(record));
  }
  return changes;
}

}  // namespace LocalServices
