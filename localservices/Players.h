#pragma once

#include <map>
#include <span>
#include <string>

#include "engine/data/Sqlite.h"
#include "localservices/Player.h"

namespace LocalServices {

// The stored players, as one transaction sees them. A player is loaded and upgraded at the first access, and the
// reference stays valid until the transaction ends. Change it in place: the transaction saves it.
class Players {
 public:
  static void CreateTable(Engine::Sqlite& database);
  Players(Engine::Sqlite& file, std::span<const PlayerUpgrade> allUpgrades, const Transaction& owner)
      : database(file), upgrades(allUpgrades), transaction(owner) {}

  Player* Find(const std::string& id);  // null when the user has no profile
  Player& Get(const std::string& id);   // refuses with 404 when the user has no profile
  Player& GetOrCreate(const std::string& id);

  // Writes the players that have changed, and returns a description of the changes of each, by id.
  std::map<std::string, std::string> Save();

 private:
  struct Loaded {
    Player player;
    std::string record;  // as it is stored; empty for a new player
  };

  void Upgrade(Player& player) const;

  Engine::Sqlite& database;
  std::span<const PlayerUpgrade> upgrades;
  const Transaction& transaction;
  std::map<std::string, Loaded> loaded;
};

}  // namespace LocalServices
