#include "localservices/Player.h"

#include "localservices/Balances.h"
#include "localservices/chests/Chests.h"

namespace LocalServices {
namespace {

// The tutorial sends nothing to the server, so a new player starts as it leaves them.
constexpr int TutorialTrophies = 20;
constexpr int TutorialCoins = 2000;  // in all, with the rewards of the ranks

// Also the first upgrade: earlier builds stored no characters and raised no rank.
void GrantMilestones(Player& player, const Transaction& transaction) {
  Grant(player, transaction.Content["milestonesV2"][0]["rewards"], transaction);
  RaiseRank(player, transaction);
  if (!player.Owns(player.profile.selectedCharacter))
    player.profile.selectedCharacter = player.characters.begin()->first;
}

// Earlier builds didn't note what had been sold.
void CollectStorage(Player& player, const Transaction&) {
  for (const StoredItem& item : player.storage) Collect(player, item.itemId, item.state);
}

// Earlier builds sent the league's rivals to a city of their division.
void ChooseLeagueCity(Player& player, const Transaction&) { player.league.city = player.NewestCity(); }

}  // namespace

bool Player::Owns(const std::string& character) const {
  const auto found = characters.find(character);
  return found != characters.end() && found->second.level > 0;
}

void FollowClock(Player& player, DateTime now) {
  const TimeSpan setBack = player.savedAt - now;
  if (setBack <= TimeSpan()) return;
  for (TimedChest& chest : player.chestSlots) chest.expiration = chest.expiration - setBack;
  for (PawnedStack& stack : player.pawned) stack.ends = stack.ends - setBack;
  if (player.league.season) player.league.season -= setBack.Days() / 7;
  player.savedAt = now;
}

Player NewPlayer(const std::string& id, const Transaction& transaction) {
  Player player;
  player.id = id;
  player.currencies = {.trophies = TutorialTrophies,
                       .hardCurrency = 30,
                       .storageSlots = 6,
                       .calculatorPower = 3,
                       .stopPower = 3,
                       .energy = 10};
  GrantMilestones(player, transaction);
  player.currencies.softCurrency = TutorialCoins;
  GrantTimedChest(player, transaction);
  return player;
}

// Append only: a stored player's version is a position in this list.
std::vector<PlayerUpgrade> PlayerUpgrades() {
  return {GrantMilestones, GrantTimedChest, CollectStorage, ChooseLeagueCity};
}

}  // namespace LocalServices
