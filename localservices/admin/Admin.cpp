/*
 * Lets testers read their own profile and give themselves match rewards, characters and character
 * tokens. AdminRoutes ties each handler to a method, a path and an example, and marks it as being
 * for admins. A handler changes the player in memory and returns the JSON of the response. Checks
 * run between changes, so a refusal may come halfway; the transaction around the request then
 * discards what was already done.
 */
#include <algorithm>
#include <map>
#include <string>
#include <vector>

#include "localservices/Balances.h"
#include "localservices/Features.h"
#include "localservices/Items.h"

// The calls of the testers' tools. They change only the player who sends them.

namespace LocalServices {
namespace {

struct MatchRewards {
  int trophies = 0;
  int price = 0;
  std::map<std::string, Stack> items;  // the names say nothing that the stacks don't
  int position = 0;
};
// Boost.Describe knows only the members listed here, so a new field has to be added to this list
// too.
BOOST_DESCRIBE_STRUCT(MatchRewards, (), (trophies, price, items, position))

void RequireOwnId(const Player& player, std::string_view id) {
  if (id != player.id) throw Refusal(40300, "Only the player's own id is allowed");
}

void RequireNotNegative(int amount) {
  if (amount < 0) throw Refusal(42200, "An amount is negative");
}

std::string GetProfiles(Player& player, const Call& call) {
  // The whole value is compared, so a list of ids is refused even if it contains the player's own.
  RequireOwnId(player, call.QueryValue("ids"));
  return ToJson(std::map<std::string, Profile>{{player.id, player.profile}});
}

// A stack on the truck may be higher than one on a shelf.
void PutOnTruck(Player& player, const Stack& stack, const Content& content) {
  // Only the quantity is capped for this check: a stack of 30 is checked as 1, while zero or a
  // negative number reaches the check unchanged.
  RequireValidStack({stack.itemId, std::min(stack.quantity, 1), stack.state}, content);
  // Adding zero gives access to the entry and its count before the change. The haul then grows by
  // what storage really gained: if the count goes from 8 to 10, by 2, whatever quantity was asked
  // for.
  StoredItem& stored = AddToStorage(player, stack.itemId, stack.state, 0);
  const int before = stored.quantity;
  stored.haulQuantity += AddToStorage(player, stack.itemId, stack.state, stack.quantity).quantity - before;
}

// As after a match. The position changes nothing: the sender has worked out what it has earned.
void Settle(Player& player, const MatchRewards& rewards, const Call& call) {
  // All three amounts are checked before the first change; the stacks are checked one by one in
  // PutOnTruck.
  for (const int amount : {rewards.trophies, rewards.price, rewards.position}) RequireNotNegative(amount);
  PayUpTo(player, "softCurrency", rewards.price);
  for (const auto& [name, stack] : rewards.items) PutOnTruck(player, stack, call.Content);
  Credit(player, "trophies", rewards.trophies, call);
}

std::string GrantRewards(Player& player, const Call& call) {
  // Any id but the player's own is refused and map keys are unique, so at most one entry is
  // settled. An empty object changes nothing and returns the current currencies.
  for (const auto& [id, rewards] : call.RequireBody<std::map<std::string, MatchRewards>>()) {
    RequireOwnId(player, id);
    Settle(player, rewards, call);
  }
  return JsonObject("currencies", player.currencies);
}

std::string UnlockCharacters(Player& player, const Call& call) {
  for (const JsonNode character : call.Content["characters"].Items()) {
    const std::string id = character["id"].Text();
    // Characters already owned are skipped, so repeating the call doesn't grant them again.
    if (!player.Owns(id)) Grant(player, {.rewardId = id, .rewardType = "character"}, call);
  }
  return JsonObject();
}

std::string GrantTokens(Player& player, const Call& call) {
  for (const auto& [id, tokens] : call.RequireBody<std::map<std::string, int>>()) {
    // These ids come from the sender, unlike those in UnlockCharacters, so each is looked up
    // before anything is granted for it. Zero tokens are accepted.
    if (!Find(call.Content["characters"], id)) throw Refusal(40400, "There is no such character");
    RequireNotNegative(tokens);
    Grant(player, {.rewardId = id, .rewardType = "characterToken", .amount = tokens}, call);
  }
  return JsonObject();
}

}  // namespace

std::vector<Route> AdminRoutes() {
  const std::string profiles = "/gavelon-alpha-api/v1/admin/profiles";
  // Keyed by the same id as the example query below, since both handlers refuse any id but that of
  // the player who sends the request.
  const std::string rewards =
      R"({"ann":{"trophies":20,"price":5,"items":{"item817-NEW":{"itemId":"item817","quantity":1,"state":"NEW"}},)"
      R"("position":0}})";
  return {
      {.Method = "GET",
       .Path = profiles,
       .Handler = GetProfiles,
       .Example = {.Path = profiles + "?ids=ann"},
       .IsForAdmins = true},
      {.Method = "POST",
       .Path = "/admin/rewards",
       .Handler = GrantRewards,
       .Example = {.Body = rewards},
       .IsForAdmins = true},
      {.Method = "POST",
       .Path = "/admin/character/unlock",
       .Handler = UnlockCharacters,
       .Example = {.Body = "{}"},
       .IsForAdmins = true},
      {.Method = "POST",
       .Path = "/admin/character/tokens",
       .Handler = GrantTokens,
       .Example = {.Body = R"({"char1":5})"},
       .IsForAdmins = true},
  };
}

}  // namespace LocalServices
