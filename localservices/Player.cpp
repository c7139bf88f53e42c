#include "localservices/Player.h"

#include "localservices/Transaction.h"

namespace LocalServices {

Player NewPlayer(const std::string& id, const Transaction& transaction) {
  Player player;
  player.id = id;
  player.currencies = {
      .softCurrency = 1000, .hardCurrency = 30, .storageSlots = 6, .calculatorPower = 3, .stopPower = 3, .energy = 10};
  for (const JsonNode reward : transaction.Content["milestonesV2"][0]["rewards"].Items()) {
    const std::string type = reward["rewardType"].Text();
    if (type == "city") player.currencies.cities.push_back(reward["rewardId"].Text());
    if (type == "character") player.profile.selectedCharacter = reward["rewardId"].Text();
  }
  return player;
}

// Append only: a stored player's version is a position in this list.
std::vector<PlayerUpgrade> PlayerUpgrades() { return {}; }

}  // namespace LocalServices
