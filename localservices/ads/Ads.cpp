#include <algorithm>

#include "engine/data/Record.h"
#include "localservices/Balances.h"
#include "localservices/Features.h"

namespace LocalServices {

static constexpr int DailyGems = 5;

// A video pays the highest entry fee among the player's cities, so that a player without coins can play again.
static std::string RewardVideo(Player& player, const Call& call) {
  int fee = 0;
  for (const std::string& city : player.currencies.cities) {
    for (const JsonNode entry : Find(call.Content["cities"], city)["entry"].Items()) {
      if (entry["entryId"].Text() == "softCurrency") fee = std::max(fee, entry["amount"].Int());
    }
  }
  Credit(player, "softCurrency", fee, call);
  return JsonObject("currencies", player.currencies);
}

// Pays once a day. A repeated claim returns the unchanged balances.
static std::string RewardDailyVideo(Player& player, const Call& call) {
  if (player.dailyVideo != call.Now.Date()) Credit(player, "hardCurrency", DailyGems, call);
  player.dailyVideo = call.Now.Date();
  return JsonObject("currencies", player.currencies);
}

std::vector<Route> AdsRoutes() {
  return {{"POST", "/ads/rewarded", RewardVideo}, {"POST", "/ads/daily-rewarded", RewardDailyVideo}};
}

}  // namespace LocalServices
