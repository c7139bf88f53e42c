/*
 * Measures what it costs to turn the server's profile response into the game's cached data. One
 * dispatched signal carries the parsed response to the balances, the profile and the items, which
 * are built on the same dispatcher. The time is set against a bare parse of the same text by
 * Boost.JSON.
 */
#include <boost/json.hpp>
#include <string>

#include "bench/Report.h"
#include "engine/data/Record.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/InventoryModel.h"
#include "game/core/profile/PlayerProfile.h"
#include "localservices/Player.h"

using namespace Gavelon;

// The server's response for a player with a full storage.
static std::string Me() {
  LocalServices::Player player{.profile = {.alias = "Zoë", .picture = "default", .selectedCharacter = "char01"},
                               .currencies = {.softCurrency = 12'500, .cities = {"City01", "City02"}}};
  for (int i = 0; i < 300; ++i) player.storage.push_back({"item" + std::to_string(i), 3, 1, "WORN", "permanent"});
  return JsonObject("profile", player.profile, "currencies", player.currencies, "storage", player.storage);
}

// The game receives this response at each start, and after most of the player's actions.
void MeasurePlayerData(Report& report) {
  // Made once, outside the measured work, so that writing the JSON doesn't count.
  const std::string text = Me();
  const Runtime runtime;
  auto& signals = GameServices::RegisterService<SignalDispatcher>(std::make_unique<SignalDispatcher>());
  GameApiClient api;
  GameServices::RegisterService<VirtualOffersAndTransactionsAnalytics>(
      std::make_unique<VirtualOffersAndTransactionsAnalytics>());
  const CurrencyModel balances(api, signals);
  const PlayerProfile profile(api, signals);
  const InventoryModel items(api, signals);

  // Builds the document anew on each call, so parsing is part of the measured time and memory.
  const auto receive = [&] { signals.Dispatch(GetProfileResponseSignal{JsonDocument(text)}); };
  report.Compare("300 items, balances and profile, from bytes to caches", 2.0, receive,
                 [&] { boost::json::parse(text); });
  report.PeakMemory("300 items, balances and profile, tree and caches", 250, receive);
}
