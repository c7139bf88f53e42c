#include <algorithm>

#include "engine/data/Record.h"
#include "engine/data/Text.h"
#include "localservices/Features.h"

namespace LocalServices {

// The game's name input allows 10 characters, but a name from a social network may be longer.
static constexpr std::size_t MaxNameLength = 40;
// Rivals receive the address with the state of a match.
static constexpr std::size_t MaxPictureLength = 2048;

static std::string CheckedName(std::string name) {
  if (CharacterCount(name) > MaxNameLength) throw Refusal(40000, "The name is too long");
  if (std::ranges::any_of(ToCharacters(name), IsControlCharacter))
    throw Refusal(40000, "The name has a control character");
  return name;
}

static std::string GetMe(Player& player, const Call&) {
  return JsonObject("profile", player.profile, "currencies", player.currencies, "storage", player.storage, "gifts",
                    player.gifts);
}

static std::string GetProfile(Player& player, const Call&) { return ToJson(player.profile); }

// Creates or changes the profile. Members that the request leaves out keep their values.
static std::string PostProfile(Player& player, const Call& call) {
  Profile& profile = player.profile;
  // The game sends the stored name with every change, and that name may be older than the rules.
  if (const std::string name = call.Body["alias"].Text(profile.alias); name != profile.alias)
    profile.alias = CheckedName(name);
  if (const std::string picture = call.Body["picture"].Text(profile.picture); picture.size() <= MaxPictureLength)
    profile.picture = picture;
  profile.avatarFrame = call.Body["avatarFrame"].Text(profile.avatarFrame);
  profile.selectedCharacter = call.Body["selectedCharacter"].Text(profile.selectedCharacter);
  if (profile.alias.empty()) throw Refusal(40000, "A player needs a name");
  if (!player.Owns(profile.selectedCharacter)) throw Refusal(40000, "The player doesn't own this character");
  return JsonObject();
}

std::vector<Route> ProfileRoutes() {
  return {
      {"GET", "/me", GetMe},
      {"GET", "/profile", GetProfile},
      {"POST",
       "/profile",
       PostProfile,
       {.Body = R"({"alias":"Ann","picture":"default","selectedCharacter":"char1"})"},
       true},
  };
}

}  // namespace LocalServices
