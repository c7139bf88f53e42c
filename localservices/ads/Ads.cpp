#include <algorithm>

#include "engine/data/Record.h"
#include "localservices/Balances.h"
#include "localservices/Features.h"

namespace LocalServices {

static constexpr int DailyGems = 5;

static int EntryFee(JsonNode city) {
  int fee = 0;
  for (const JsonNode entry : city["entry"].Items())
    if (entry["entryId"].Text() == "softCurrency") fee += entry["amount"].Int();
  return fee;
}

// A video pays the highest entry fee among the player's cities, and at least what is missing to enter the first city:
// no player is out of the game for good.
static std::string RewardVideo(Player& player, const Call& call) {
  const JsonNode cities = call.Content["cities"];
  const JsonNode first = *cities.Items().begin();
  int coins = std::max(0, first["minimumMoney"].Int() + EntryFee(first) - player.currencies.softCurrency);
  for (const std::string& city : player.currencies.cities) coins = std::max(coins, EntryFee(Find(cities, city)));
  Credit(player, "softCurrency", coins, call);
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
