/*
 * Joins the server's timers, which come from Download() or PutList(), with this device's rows,
 * which `rows` mirrors from the client database. Either way a list goes through ReadList() to
 * Read(), which copies the matching row onto the timer. Data goes back through Save(), called by
 * Change() and GiveShelves(): it writes the map and the database together, so that the next list
 * finds the shelf and the counters again.
 */
#include "game/pawnshop/shop/SellTimers.h"

#include <algorithm>
#include <ranges>
#include <set>
#include <utility>

#include "engine/core/Clock.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/SQLDatabase.h"
#include "game/core/api/GameApiClient.h"
#include "game/pawnshop/shop/SlotCodes.h"

namespace Gavelon {

namespace {

constexpr GameCall<> GetTimers = {.Path = "/pawn", .Events = GameApiAnalytics::GetPawnTimerStatus};

// A timer as the server sends it.
struct PawnTimerStatus {
  // The member names serve as the JSON keys, so renaming one breaks the reading. The item's state
  // isn't among them, because ReadState() reads it apart.
  std::string id;
  std::string item;
  std::string expiration;
  int quantity = 0;
  std::string customerId;
  int offerValue = 0;
  int moreOfferCost = 0;
  int bestOfferCost = 0;
  int nextOfferCount = 0;
};
BOOST_DESCRIBE_STRUCT(PawnTimerStatus, (),
                      (id, item, expiration, quantity, customerId, offerValue, moreOfferCost, bestOfferCost,
                       nextOfferCount))

ItemQualityState ReadState(JsonNode state) {
  // The error is caught here rather than in Read(), so a bad state costs the stack its quality but
  // doesn't remove it from the list.
  try {
    return FromJson<ItemQualityState>(state);
  } catch (const JsonError&) {
    KvDebug::LogError("Failed to parse item state! " + state.Text());
    return ItemQualityState::WORN;
  }
}

void TakeRow(SellTimerStatus& timer, const PawnShopTimersDAO& row) {
  timer.SlotIndex = row.SlotIndex;
  timer.FastOffer = row.IsFastOffer;
  timer.OffersRefused = row.OffersRefused;
  timer.RenewEnergySpent = row.RenewEnergySpent;
  timer.RenewHCSpent = row.RenewHCSpent;
  timer.PawnTime = row.PawnTime;
}

}  // namespace

// The base receives the callback before `api` is set, so the callback must not run during the
// base's construction. The rows are loaded here because Read() looks them up in the map and
// doesn't query the database.
SellTimers::SellTimers(GameApiClient& client, SQLDatabase& clientDatabase)
    : Cached([this] { return Download(); }), api(client), database(clientDatabase) {
  for (auto& row : database.ReadQuery<PawnShopTimersDAO>(TableOf<PawnShopTimersDAO>().SelectAll,
                                                         "The shelves of the pawn shop can't be read: {0}"))
    rows[row.TimerId] = row;
}

std::optional<SellTimerStatus> SellTimers::Find(const std::string& timerId) const {
  if (!LastKnown()) return std::nullopt;
  const auto timer = std::ranges::find(*LastKnown(), timerId, &SellTimerStatus::TimerId);
  return timer == LastKnown()->end() ? std::nullopt : std::optional(*timer);
}

void SellTimers::PutList(JsonNode list, LogicalTime sentAt) { Put(ReadList(list), sentAt); }

std::optional<SellTimerStatus> SellTimers::Read(JsonNode node) const try {
  auto stored = FromJson<PawnTimerStatus>(node);
  const auto end = DateTime::Parse(stored.expiration);
  // Both checks must stay ahead of the timer's construction, which moves the id away and
  // dereferences `end`.
  if (stored.id.empty()) node["id"].Refuse("an id");
  if (!end) node["expiration"].Refuse("a time");
  SellTimerStatus timer{.TimerId = std::move(stored.id),
                        .ItemId = std::move(stored.item),
                        .ItemState = ReadState(node["state"]),
                        .Quantity = stored.quantity,
                        .TimerEnd = end->ToUtc(),
                        .CustomerId = std::move(stored.customerId),
                        .OfferValue = stored.offerValue,
                        .MoreOfferCost = stored.moreOfferCost,
                        .BestOfferCost = stored.bestOfferCost,
                        .NextOfferCount = stored.nextOfferCount,
                        .PawnTime = System<Clock>().LocalNow()};
  // Without a row the timer keeps the defaults: SlotIndex -1, which makes GiveShelves() find it a
  // shelf, and the present local time as its PawnTime.
  if (const auto row = rows.find(timer.TimerId); row != rows.end()) TakeRow(timer, row->second);
  return timer;
} catch (const JsonError& error) {
  KvDebug::LogError(Format("Left out the sell timer \"{0}\": {1}", node["id"].Text(), error.what()));
  return std::nullopt;
}

// Replaces the timer with the same id or appends a new one; an unknown list counts as empty.
// Invalidate() has to follow Put(), so that the list just stored counts as stale.
void SellTimers::Change(const SellTimerStatus& timer) {
  std::vector<SellTimerStatus> timers = LastKnown() ? *LastKnown() : std::vector<SellTimerStatus>();
  const auto known = std::ranges::find(timers, timer.TimerId, &SellTimerStatus::TimerId);
  if (known == timers.end())
    timers.push_back(timer);
  else
    *known = timer;
  Save(timer);
  Put(std::move(timers));
  Invalidate();
}

void SellTimers::Remove(const std::string& timerId) {
  Invalidate();
  rows.erase(timerId);
  database.DeleteData(PawnShopTimersDAO{.TimerId = timerId});
}

Task<std::vector<SellTimerStatus>> SellTimers::Download() {
  const JsonDocument response = co_await api.Call(GetTimers);
  co_return ReadList(response.Root());
}

std::vector<SellTimerStatus> SellTimers::ReadList(JsonNode list) const {
  std::vector<SellTimerStatus> timers;
  for (const JsonNode node : list.Items())
    if (auto timer = Read(node)) timers.push_back(std::move(*timer));
  return timers;
}

// Works in two passes: the first confirms the stacks that may stay, the second gives the others
// the lowest free index. With 4 permanent shelves, 1 rented one and the codes 0, 0, 1005 and -1,
// the first 0 and 1005 (index 5) stay; then -1 gets 1 and the second 0 gets 2. The list must be
// known already, as it is dereferenced at once.
void SellTimers::GiveShelves(int permanentShelves, int rentedShelves) {
  std::vector<SellTimerStatus> timers = *LastKnown();
  std::set<int> taken;
  // Points into `timers`, which must not grow or shrink until the second pass is over.
  std::vector<SellTimerStatus*> unplaced;
  for (SellTimerStatus& timer : timers) {
    const int shelf = NormalizeSlotIndex(timer.SlotIndex);
    const bool isRented = shelf >= permanentShelves;
    // The insertion comes last, so that a stack refused for another reason doesn't occupy the
    // shelf. Each rented shelf that is kept uses up one of `rentedShelves`.
    if (shelf >= 0 && (!isRented || rentedShelves > 0) && taken.insert(shelf).second)
      rentedShelves -= isRented;
    else
      unplaced.push_back(&timer);
  }
  if (unplaced.empty()) return;
  // Goes backwards, so the last unplaced stack of the list gets the lowest free shelf.
  for (SellTimerStatus* timer : unplaced | std::views::reverse) {
    timer->SlotIndex = 0;
    while (!taken.insert(timer->SlotIndex).second) ++timer->SlotIndex;
    Save(*timer);
  }
  // Read before Put(), because new shelves don't make the server's part of the list any newer: a
  // stale list has to stay stale.
  const bool wasFresh = IsFresh();
  Put(std::move(timers));
  if (!wasFresh) Invalidate();
}

void SellTimers::Save(const SellTimerStatus& timer) {
  const PawnShopTimersDAO row{.TimerId = timer.TimerId,
                              .SlotIndex = timer.SlotIndex,
                              .IsFastOffer = timer.FastOffer,
                              .OffersRefused = timer.OffersRefused,
                              .RenewEnergySpent = timer.RenewEnergySpent,
                              .RenewHCSpent = timer.RenewHCSpent,
                              .PawnTime = timer.PawnTime};
  rows[timer.TimerId] = row;
  database.InsertData(row);
}

}  // namespace Gavelon
