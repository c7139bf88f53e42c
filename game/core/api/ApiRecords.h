#pragma once

#include <boost/describe/class.hpp>
#include <string>
#include <vector>

#include "game/Gavelon.h"

// Records of the game services that several features read. Members are named as in the JSON.

namespace Gavelon {

struct ProfileInfo {
  std::string alias;
  std::string avatarFrame;
  std::string picture;  // an address, or the name of a picture of the game
  std::string selectedCharacter;
};
BOOST_DESCRIBE_STRUCT(ProfileInfo, (), (alias, avatarFrame, picture, selectedCharacter))

struct IdQuantityPair {
  std::string id;
  int quantity = 0;
};
BOOST_DESCRIBE_STRUCT(IdQuantityPair, (), (id, quantity))

struct StringArray {
  std::vector<std::string> claimedPawnIds;
};
BOOST_DESCRIBE_STRUCT(StringArray, (), (claimedPawnIds))

// The player's balances.
struct SerializedCurrencies {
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
BOOST_DESCRIBE_STRUCT(SerializedCurrencies, (),
                      (trophies, pawnTokens, pawnGachaLevel, pawnGachaXp, softCurrency, hardCurrency, storageSlots,
                       rank, cities, storageSlotsTemporary, haulSlotsTemporary, calculatorPower, stopPower, energy,
                       avatarItems))

struct RewardResponse {
  SerializedCurrencies currencies;
};
BOOST_DESCRIBE_STRUCT(RewardResponse, (), (currencies))

}  // namespace Gavelon
