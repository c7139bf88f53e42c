#pragma once

#include <map>
#include <string>
#include <string_view>

#include "localservices/configuration/Content.h"

namespace LocalServices {

// An item of the content.
struct Thing {
  std::string Id;
  std::string Rarity;
  std::string BoxType;
  int ListPrice = 0;
  bool IsJunk = false;
  double Chance = 0;  // that a draw at this venue gives it
};

// The city or event in which a match is played, with the things that its lots are made of.
struct Venue {
  // Refuses with 404 when the content has no such city or event.
  Venue(const LocalServices::Content& content, std::string id);

  // What a thing is worth in this condition, as the game calculates it.
  int ValueOf(const std::string& itemId, std::string_view condition) const;

  const LocalServices::Content& Content;
  std::string Id;
  bool IsEvent;
  JsonNode Config;  // its entry in "cities" or "events"
  int MinimumMoney;
  std::map<std::string, Thing> Things;  // by id
};

}  // namespace LocalServices
