/*
 * Records that the player has been notified of a gift, and refuses an id that matches none of the
 * player's gifts with a 409.
 */
#include <algorithm>

#include "localservices/Features.h"

namespace LocalServices {

// May be repeated.
static std::string NotifyGift(Player& player, const Call& call) {
  const auto gift = std::ranges::find(player.gifts, call.Require<std::string>("id"), &Gift::id);
  if (gift == player.gifts.end()) throw Refusal(40900, "The player has no such gift");
  gift->notified = true;
  return JsonObject();
}

std::vector<Route> GiftRoutes() { return {{"POST", "/gifts/notify", NotifyGift, {.Body = R"({"id":"firstPower"})"}}}; }

}  // namespace LocalServices
