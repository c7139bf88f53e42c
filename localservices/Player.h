#pragma once

#include <boost/describe/class.hpp>
#include <cstddef>
#include <map>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"

// The server's record of a player. It is stored whole after every transaction that changes it, so a feature just adds
// a member for its state. Players who were stored without that member get its default; where the default is not
// enough, add an upgrade (Player.cpp).

namespace LocalServices {

struct Transaction;

struct Profile {
  std::string alias;
  std::string avatarFrame;
  std::string picture;
  std::string selectedCharacter;
};
BOOST_DESCRIBE_STRUCT(Profile, (), (alias, avatarFrame, picture, selectedCharacter))

struct Currencies {
  int trophies = 0;
  int pawnTokens = 0;
  int pawnGachaLevel = 0;
  int pawnGachaXp = 0;
  int softCurrency = 0;
  int hardCurrency = 0;
  int storageSlots = 0;
  int rank = 0;
  std::vector<std::string> cities;
  int storageSlotsTemporary = 0;
  int haulSlotsTemporary = 0;
  int calculatorPower = 0;
  int stopPower = 0;
  int energy = 0;
  std::vector<std::string> avatarItems;
};
BOOST_DESCRIBE_STRUCT(Currencies, (),
                      (trophies, pawnTokens, pawnGachaLevel, pawnGachaXp, softCurrency, hardCurrency, storageSlots,
                       rank, cities, storageSlotsTemporary, haulSlotsTemporary, calculatorPower, stopPower, energy,
                       avatarItems))

struct StoredItem {
  std::string itemId;
  int quantity = 0;
  int haulQuantity = 0;
  std::string state;  // OLD, WORN or NEW
  std::string slotType;
};
BOOST_DESCRIBE_STRUCT(StoredItem, (), (itemId, quantity, haulQuantity, state, slotType))

struct CharacterProgress {
  int level = 0;  // 0: locked
  int tokens = 0;
};
BOOST_DESCRIBE_STRUCT(CharacterProgress, (), (level, tokens))

// A chest in one of the player's slots, which opens after a time.
struct TimedChest {
  std::string id;
  std::string userId;
  std::string chest;
  std::string state;  // LOCKED, or OPENING until it is opened
  Engine::DateTime expiration;
};
BOOST_DESCRIBE_STRUCT(TimedChest, (), (id, userId, chest, state, expiration))

// Something that a chest has given.
struct ChestReward {
  std::string rewardId;
  std::string rewardType;
  std::string amount;
};
BOOST_DESCRIBE_STRUCT(ChestReward, (), (rewardId, rewardType, amount))

struct DailyPurchases {
  Engine::DateTime day;
  int count = 0;
};
BOOST_DESCRIBE_STRUCT(DailyPurchases, (), (day, count))

// A stack on a shelf of the pawn shop, and the customer who wants it.
struct PawnedStack {
  std::string id;
  std::string itemId;
  int quantity = 0;
  std::string state;
  std::string slotType;   // "permanent", or "temporary" for a rented shelf
  Engine::DateTime ends;  // from then on, the customer may queue
  std::string customerId;
  int offer = 0;  // for the whole stack
  int spins = 0;  // of the wheel, for this customer
};
BOOST_DESCRIBE_STRUCT(PawnedStack, (), (id, itemId, quantity, state, slotType, ends, customerId, offer, spins))

// Something that the player has been given outside the game's rules. Its rewards are granted when it is assigned.
struct Gift {
  std::string id;  // of a gift of the content
  std::string user;
  bool notified = false;  // the game has shown it
};
BOOST_DESCRIBE_STRUCT(Gift, (), (id, user, notified))

// The player's part in the running season of the league, or in the last one that they have played in.
struct LeagueEntry {
  int season = 0;  // 0: they have never been in a league
  int division = 0;
  int score = 0;
  int rivals = 0;         // the seed of the group's bots
  bool rewarded = false;  // the prize has been claimed
  std::string city;       // the player's newest one when they joined: the bots play there, and the prizes are its own
};
BOOST_DESCRIBE_STRUCT(LeagueEntry, (), (season, division, score, rivals, rewarded, city))

struct Player {
  std::string id;
  std::size_t version = 0;   // the number of upgrades that this record has had
  Engine::DateTime savedAt;  // the time of the last change
  Profile profile;
  Currencies currencies;
  std::vector<StoredItem> storage;
  Engine::DateTime dailyVideo;                          // the day of the last reward for a daily video
  std::map<std::string, CharacterProgress> characters;  // by id; one that is missing has level 0 and no tokens
  std::map<std::string, int> chests;                    // how many of each kind have been granted
  std::vector<TimedChest> chestSlots;
  int timedChests = 0;                                   // how many have been granted; see chests/Chests.h
  int pendingChest = -1;                                 // its place in the round; -1: none
  std::string avatar;                                    // the document in Base64; empty until one is saved
  std::map<std::string, DailyPurchases> dailyPurchases;  // by offer, for those with a daily limit
  std::vector<PawnedStack> pawned;                       // in the order in which they were put on sale
  std::map<std::string, std::string> collected;          // each item ever received, and its best condition
  std::vector<std::string> directSales;                  // the receipts that have been used
  std::vector<Gift> gifts;
  LeagueEntry league;

  bool Owns(const std::string& character) const;
  std::string NewestCity() const { return currencies.cities.empty() ? "" : currencies.cities.back(); }
};
BOOST_DESCRIBE_STRUCT(Player, (),
                      (id, version, savedAt, profile, currencies, storage, dailyVideo, characters, chests, chestSlots,
                       timedChests, pendingChest, avatar, dailyPurchases, pawned, collected, directSales, gifts,
                       league))

// The services of a player's own machine follow its clock. When that has been set back, whatever the player waits for
// still takes the time that was left.
void FollowClock(Player& player, Engine::DateTime now);

// A player at the start of the game, with the content's rewards for the ranks that the tutorial reaches.
Player NewPlayer(const std::string& id, const Transaction& transaction);

// Brings a player who was stored by an earlier build one version forward. Each upgrade runs once for each such player,
// before any rule sees the record; new players need none.
using PlayerUpgrade = void (*)(Player& player, const Transaction& transaction);
std::vector<PlayerUpgrade> PlayerUpgrades();

}  // namespace LocalServices
