/*
 * Gathers the figures of a match from the room, the configuration and the player's models, and
 * sends them as named events. Records are looked up before an event is put together, and where one
 * is missing the method returns early. Two things build up during a match: the skipped collects,
 * counted here until LogMatchFinished takes them, and the inspections, which wait on the
 * SignalBoard until LogInspectAnalytics consumes them.
 */
#include "game/auction/match/MatchAnalytics.h"

#include <algorithm>
#include <fmt/ranges.h>
#include <utility>

#include "framework/core/analytics/KvAnalytics.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/match/InspectAnalyticsSignal.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/api/ServerClock.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/ItemConfig.h"
#include "game/progression/cities/CityConfig.h"

namespace Gavelon {

namespace {

using Parameters = IAnalytics::Parameters;

void Send(const std::string& event, const Parameters& parameters) {
  KvAnalytics::Instance().SendEvent(event, parameters);
}

// Callers treat null as an unknown city and send nothing.
const CityConfig* FindCity(std::string_view cityId) {
  return GameServices::GetService<CityRepository>().GetConfig(cityId);
}

// An unknown character is reported as the text "null", so the event is still sent.
std::string SelectedCharacterName() {
  const std::string& id = GameServices::GetService<CharacterModel>().GetSelectedCharacter();
  const CharacterConfig* character = GameServices::GetService<CharacterRepository>().FindConfig(id);
  return character ? character->Name : "null";
}

double SecondsSince(DateTime start) { return (System<ServerClock>().UtcNow() - start).TotalSeconds(); }

// The user property gets the new total, not the amount: with 4 stored and an amount of 2, both the
// property and the stored value become 6. A missing key counts as 0.
void IncrementCounter(const char* key, const char* property, int amount) {
  const int count = KvPlayerPrefs::GetOrDefault(key, 0) + amount;
  KvAnalytics::Instance().SetUserProperty(property, std::to_string(count));
  KvPlayerPrefs::Set(key, count);
}

// Items inside boxes count like the open ones. An id without a configuration is left out, so it is
// missing from the total as well.
RarityCounts CountItems(const IAuctionRoom& room, int lotIndex) {
  RarityCounts counts;
  const auto count = [&](const Auction::ItemData& item) {
    if (const ItemConfig* config = GameServices::GetService<ItemRepository>().GetConfig(item.Id))
      counts.Add(config->Rarity);
  };
  for (const Auction::ItemData& item : room.GetItemIds(lotIndex)) count(item);
  for (const Auction::BoxData& box : room.GetBoxes(lotIndex)) count(box.Item);
  return counts;
}

// The lots that the local player has won.
struct Winnings {
  std::vector<RarityCounts> ItemsByLot;  // of all lots; nothing for the others
  std::vector<int> LotNumbers;           // counted from 1
  double Paid = 0, Value = 0;
  int ItemCount = 0;
};

Winnings WinningsOf(const IAuctionRoom& room) {
  Winnings won;
  for (int lot = 0; lot < room.GetLotCount(); ++lot) {
    // Each lot gets its entry, even one that others have won, so that the position in ItemsByLot
    // stays the index of the lot. The reference holds for this round only, as the next
    // emplace_back may move the entries.
    RarityCounts& items = won.ItemsByLot.emplace_back();
    if (!room.IsOwnLot(lot)) continue;
    items = CountItems(room, lot);
    won.LotNumbers.push_back(lot + 1);
    won.Paid += room.GetLotBidValue(lot);
    won.Value += room.GetLotPrice(lot);
    won.ItemCount += items.Total();
  }
  return won;
}

// One flag serves both sides: a use is taken if "is by the local player" equals ofLocalPlayer.
// Order and repetitions are kept, so two uses of one power are listed twice.
std::string PowerIdsOf(const std::vector<PowersConsumed>& uses, std::string_view localPlayerId, bool ofLocalPlayer) {
  std::vector<std::string> ids;
  for (const PowersConsumed& use : uses)
    if ((use.PlayerId == localPlayerId) == ofLocalPlayer) ids.push_back(use.PowerId);
  return fmt::to_string(fmt::join(ids, ","));
}

}  // namespace

void MatchAnalytics::LogMatchRequest(const std::string& cityId) {
  if (const CityConfig* city = FindCity(cityId))
    Send("match_request",
         {{"arena", city->Id}, {"entry_fee", city->MinimumMoney}, {"character_picked", SelectedCharacterName()}});
}

// The strings are taken by value because they are used after the co_await, when the caller's own
// may be gone.
Task<> MatchAnalytics::LogPowerSelectAnalytics(std::string selectedPowerId, std::string cityId, std::string roomId) {
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
  if (!balances) co_return;
  Send("powerup_select", {{"power_up_1", selectedPowerId},
                          {"arena", cityId},
                          {"room_id", roomId},
                          {"calculator_have", balances->CalculatorPower},
                          {"bidboom_have", balances->StopPower}});
}

void MatchAnalytics::LogMatchStarted(const IAuctionRoom& room) {
  const auto connection = room.ConnectionData();
  // Without a connection there is no city id to look up, so both cases end in the same null.
  const CityConfig* city = connection ? FindCity(connection->CityId) : nullptr;
  if (!city) return;
  Send("match_started", {{"arena", city->Id},
                         {"session_id", room.GetSessionId()},
                         {"room_id", room.GetRoomId()},
                         {"entry_fee", city->MinimumMoney},
                         {"matchmaking_time", SecondsSince(connection->StartTime)},
                         {"number_of_lockers", room.GetLotCount()},
                         {"character_picked", SelectedCharacterName()}});
}

void MatchAnalytics::LogSkipCollect(int lotIndex) {
  // Only the last skipped lot is remembered, so the calls 2, 2, 2, 0 count two. The initial -1
  // equals no index of a lot.
  if (std::exchange(lastCollectSkipped, lotIndex) != lotIndex) ++collectSkippedAmount;
}

void MatchAnalytics::LogMatchFinished(const IAuctionRoom& room) {
  // Taken and reset before the first return, so that a match that can't be reported doesn't hand
  // its skips to the next one.
  const int skips = std::exchange(collectSkippedAmount, 0);
  lastCollectSkipped = -1;
  const auto connection = room.ConnectionData();
  const CityConfig* city = connection ? FindCity(connection->CityId) : nullptr;
  const std::vector<Results> rows = room.GetResults();
  const auto own = std::ranges::find(rows, room.GetLocalPlayerData().PlayerId,
                                     [](const Results& row) { return row.PlayerData.PlayerId; });
  if (!city || own == rows.end()) return;
  // The place counts from 1 and must have an entry in TrophyRewards. The entry fee below needs at
  // least one cost.
  if (city->EntryCost.empty() || own->Place > std::ssize(city->TrophyRewards)) return;
  // Place 2 reads TrophyRewards[1]. If that is 12 and the player has earned 15 trophies, the event
  // tells a base of 12 and a bonus of 3.
  const int baseTrophies = city->TrophyRewards[own->Place - 1];

  const Winnings won = WinningsOf(room);
  // The fee is the amount of the first entry cost here, while match_request and match_started send
  // the city's MinimumMoney under the same key.
  Parameters event = {{"arena", city->Id},
                      {"session_id", room.GetSessionId()},
                      {"room_id", room.GetRoomId()},
                      {"entry_fee", city->EntryCost.front().amount}};
  // Lots of other winners are listed too, with empty counts, so the number of these keys is the
  // number of lots.
  for (int number = 1; const RarityCounts& items : won.ItemsByLot)
    event.emplace_back(Format("items_unit_{0}", number++), items.Text());
  event.insert(event.end(), {{"unique_lockers_purchased", fmt::to_string(fmt::join(won.LotNumbers, ","))},
                             {"lockers_purchased", won.LotNumbers.size()},
                             {"number_of_lockers", room.GetLotCount()},
                             {"profit_ammount", own->PlayerProfit},
                             {"total_cash_paid", won.Paid},
                             {"total_cash_value", won.Value},
                             {"number_of_items", won.ItemCount},
                             {"final_position", own->Place},
                             {"auction_duration", SecondsSince(connection->StartTime)},
                             {"collect_skipped", skips},
                             {"character_picked", SelectedCharacterName()},
                             {"base_xp_amount", baseTrophies},
                             {"bonus_xp_amount", own->PlayerTrophies - baseTrophies}});
  Send("match_finished", event);
}

void MatchAnalytics::LogInspectAnalytics(const IAuctionRoom& room, bool isOnboarding) {
  // Consume takes the signal off the board, so a second call finds nothing and sends nothing.
  const auto inspected = GameServices::GetService<SignalBoard>().Consume<InspectAnalyticsSignal>();
  if (!inspected) return;
  Parameters event = {{"arena", isOnboarding ? "onboarding" : room.CityId()}, {"room_id", room.GetRoomId()}};
  // Only lots with an entry get a key, numbered from 1: entries for the lots 0 and 2 give
  // inspect_unit_1 and inspect_unit_3.
  for (const auto& [lot, counts] : inspected->inspectUnities)
    event.emplace_back(Format("inspect_unit_{0}", lot + 1), inspected->GetStorageInspectByRarity(lot));
  event.emplace_back("repeated_inspects", inspected->repeatedInspects);
  event.emplace_back("items_id_inspected", inspected->GetItemIdsInspected());
  Send("auction_inspect", event);
}

void MatchAnalytics::LogPowerUsed(const std::vector<std::vector<PowersConsumed>>& units, std::string_view localPlayerId,
                                  const std::string& cityId, const std::string& roomId) {
  constexpr int ReportedLots = 4;
  // The loops below index four lots without a further check. Lots after the fourth are ignored.
  if (std::ssize(units) < ReportedLots) return;
  Parameters event;
  // The lists of the player come first for all four lots, then those of the opponents. A lot
  // without uses sends an empty text, so the event has the same keys each time.
  for (int lot = 0; lot < ReportedLots; ++lot)
    event.emplace_back(Format("unit{0}_player_powerup", lot + 1), PowerIdsOf(units[lot], localPlayerId, true));
  for (int lot = 0; lot < ReportedLots; ++lot)
    event.emplace_back(Format("unit{0}_opponent_powerup", lot + 1), PowerIdsOf(units[lot], localPlayerId, false));
  event.insert(event.end(), {{"arena", cityId}, {"room_id", roomId}});
  Send("powerup_used", event);
}

void MatchAnalytics::LogPowerUpPopupChoices(int value) {
  // The position is the value of the choice, so the order matters. A value outside the list is
  // sent as "none".
  constexpr const char* options[] = {"no_powerups", "yes_powerups_no_notification", "yes_powerups_yes_notification"};
  Send("powerups_popup", {{"option", value >= 0 && value < std::ssize(options) ? options[value] : "none"}});
}

void MatchAnalytics::IncrementAuctionsPlayed() { IncrementCounter("AUCTIONS_PLAYED", "auctions_played_total", 1); }

void MatchAnalytics::IncrementLockersBought(int amount) {
  IncrementCounter("LOCKERS_BOUGHT", "lockers_bought_total", amount);
}

}  // namespace Gavelon
