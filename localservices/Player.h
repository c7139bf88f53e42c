#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <vector>

#include "localservices/configuration/Content.h"

// All that the services know of a player. It is stored whole after every call that changes it, so a feature keeps its
// state in a member of its own here; players who were stored without it start with its defaults.

namespace LocalServices {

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

struct Player {
  std::string id;
  Profile profile;
  Currencies currencies;
  std::vector<StoredItem> storage;
  DateTime dailyVideo;  // the day of the last reward for a daily video
};
BOOST_DESCRIBE_STRUCT(Player, (), (id, profile, currencies, storage, dailyVideo))

// As everybody starts: with what the content gives for the first rank.
Player NewPlayer(const std::string& id, const Content& content);

}  // namespace LocalServices
