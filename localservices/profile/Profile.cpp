#include "engine/data/Record.h"
#include "localservices/Features.h"

namespace LocalServices {

Player NewPlayer(const std::string& id, const Content& content) {
  Player player;
  player.id = id;
  player.currencies = {
      .softCurrency = 1000, .hardCurrency = 30, .storageSlots = 6, .calculatorPower = 3, .stopPower = 3, .energy = 10};
  for (const JsonNode reward : content["milestonesV2"][0]["rewards"].Items()) {
    const std::string type = reward["rewardType"].Text();
    if (type == "city") player.currencies.cities.push_back(reward["rewardId"].Text());
    if (type == "character") player.profile.selectedCharacter = reward["rewardId"].Text();
  }
  return player;
}

static std::string GetMe(Player& player, const Call&) {
  return JsonObject("profile", player.profile, "currencies", player.currencies, "storage", player.storage);
}

static std::string GetProfile(Player& player, const Call&) { return ToJson(player.profile); }

// Creates, renames or changes the character: what isn't sent stays.
static std::string PostProfile(Player& player, const Call& call) {
  Profile& profile = player.profile;
  profile.alias = call.Body["alias"].Text(profile.alias);
  profile.picture = call.Body["picture"].Text(profile.picture);
  profile.avatarFrame = call.Body["avatarFrame"].Text(profile.avatarFrame);
  profile.selectedCharacter = call.Body["selectedCharacter"].Text(profile.selectedCharacter);
  if (profile.alias.empty()) throw Refusal(40000, "A player needs a name");
  if (!Find(call.Content["characters"], profile.selectedCharacter)) throw Refusal(40000, "There is no such character");
  return JsonObject();
}

std::vector<Route> ProfileRoutes() {
  return {
      {"GET", "/me", GetMe},
      {"GET", "/profile", GetProfile},
      {"POST", "/profile", PostProfile, true},
  };
}

}  // namespace LocalServices
