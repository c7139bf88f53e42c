/*
 * Answers questions about an auction from one state record and turns changes of that record into
 * signals. The queries read `state` afresh at each call and fall back to empty records where it
 * has no entry. AnnounceChanges compares `state` with `announced`, the copy kept from the last
 * announcement, and goes through the match's start, its lots, its players and its end in that
 * order. Whoever changes `state` has to call it afterwards, or listeners hear nothing.
 */
#include "game/auction/room/AuctionRoomBase.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/room/AuctionSignals.h"

namespace Gavelon {

namespace {

// Any index is allowed, negative ones too: outside the list the answer is a shared record of
// default values. The reference otherwise points into `match`, so it must not be kept across a
// change of the lots.
const LotState& LotOf(const AuctionState& match, int lotIndex) {
  static const LotState none;
  return lotIndex >= 0 && lotIndex < std::ssize(match.lots) ? match.lots[lotIndex] : none;
}

const PlayerState& PlayerOf(const AuctionState& match, std::string_view playerId) {
  static const PlayerState none;
  const PlayerState* player = match.players.Find(playerId);
  return player ? *player : none;
}

template <class T>
std::vector<T> ValuesOf(const OrderedMap<T>& map) {
  std::vector<T> values;
  for (const auto& [key, value] : map) values.push_back(value);
  return values;
}

// The figures come from the server, and their sums may not fit.
int Saturate(std::int64_t sum) {
  return static_cast<int>(
      std::clamp<std::int64_t>(sum, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

template <class Signal>
void Dispatch(const Signal& signal) {
  GameServices::GetService<SignalDispatcher>().Dispatch(signal);
}

// Whether a status that went from `before` to `now` has entered the phase, if only in passing.
template <class Status>
bool HasEntered(Status phase, Status before, Status now, bool fillsGaps) {
  // With gaps filled, a lot that goes from WAITING straight to FINISHED enters INSPECT, PLAY and
  // FINISHED, one for each call. A status that moves backwards enters only the phase it lands on,
  // because nothing lies between in ascending order.
  return phase == now ? before != now : fillsGaps && before < phase && phase < now;
}

void AnnouncePlayer(const std::string& playerId, const PlayerState& before, const PlayerState& now) {
  if (now.powers != before.powers) {
    KvDebug::Log("PlayerID=" + playerId + " powers changed.");
    Dispatch(PlayerPowersChangedSignal{playerId, ValuesOf(now.powers)});
  }
  if (now.effects != before.effects) {
    KvDebug::Log("PlayerID=" + playerId + " effects changed.");
    Dispatch(PlayerEffectsChangedSignal{playerId, ValuesOf(now.effects)});
  }
}

}  // namespace

// ---- queries ----

const LotState& AuctionRoomBase::GetLot(int lotIndex) const { return LotOf(state, lotIndex); }
const PlayerState& AuctionRoomBase::GetPlayer(std::string_view playerId) const { return PlayerOf(state, playerId); }

std::vector<Results> AuctionRoomBase::GetResults() const {
  std::vector<Results> rows;
  for (const auto& [id, player] : state.players)
    rows.push_back({GetPlayerDataById(id), GetPlayerTotalProfit(id), player.trophiesEarned});
  // The sort is stable, so players with equal profit keep the order of the state.
  std::ranges::stable_sort(rows, std::greater(), &Results::PlayerProfit);
  // The place comes from the first row with the same profit, so ties share it and the next place
  // is skipped: profits of 0, 0 and -30 give 1, 1 and 3.
  for (Results& row : rows)
    row.Place = 1 + static_cast<int>(std::ranges::find(rows, row.PlayerProfit, &Results::PlayerProfit) - rows.begin());
  return rows;
}

std::vector<PlayerData> AuctionRoomBase::GetEnemiesData() const {
  std::vector<PlayerData> enemies;
  for (const auto& [id, player] : state.players)
    if (id != GetSessionId()) enemies.push_back(GetPlayerDataById(id));
  return enemies;
}

PlayerData AuctionRoomBase::GetPlayerDataById(std::string_view playerId) const {
  const PlayerState& player = GetPlayer(playerId);
  return {.PlayerName = player.name,
          .PlayerId = std::string(playerId),
          .PlayerPhoto = player.photoUrl,
          .Money = player.money,
          .LastBid = player.lastBid,
          .PlayerCharacter = player.character,
          .Trophies = player.trophies,
          .Powers = ValuesOf(player.powers),
          .Effects = ValuesOf(player.effects)};
}

// Sums in 64 bits and narrows once at the end, so a large gain and a large loss can still cancel
// out on the way.
int AuctionRoomBase::GetPlayerTotalProfit(std::string_view playerId) const {
  std::int64_t profit = 0;
  for (int i = 0; i < GetLotCount(); ++i)
    if (GetLot(i).bidOwner == playerId) profit += GetLotProfit(i);
  return Saturate(profit);
}

std::vector<Auction::ItemData> AuctionRoomBase::GetItemIds(int lotIndex) const {
  std::vector<Auction::ItemData> items;
  for (const auto& [key, item] : GetLot(lotIndex).items) items.push_back({item.itemId, item.state});
  return items;
}

std::vector<Auction::BoxData> AuctionRoomBase::GetBoxes(int lotIndex) const {
  std::vector<Auction::BoxData> boxes;
  for (const auto& [key, box] : GetLot(lotIndex).boxes) boxes.push_back({box.boxId, {box.itemId, box.state}});
  return boxes;
}

std::optional<PlayerData> AuctionRoomBase::GetLotOwner(int lotIndex) const {
  const std::string& owner = GetLot(lotIndex).bidOwner;
  // A bid owner who isn't among the players counts as no owner, so callers never get a PlayerData
  // without a player behind it.
  if (owner.empty() || !state.players.contains(owner)) return std::nullopt;
  return GetPlayerDataById(owner);
}

bool AuctionRoomBase::IsOwnLot(int lotIndex) const {
  const std::optional<PlayerData> owner = GetLotOwner(lotIndex);
  return owner && owner->PlayerId == GetSessionId();
}

int AuctionRoomBase::GetLotProfit(int lotIndex) const {
  // One side is widened before the subtraction, which could overflow an int: a price of INT_MAX
  // and a bid of -5 give INT_MAX here.
  return Saturate(std::int64_t{GetLotPrice(lotIndex)} - GetLotBidValue(lotIndex));
}

// ---- signals ----

void AuctionRoomBase::AnnounceChanges(Announcement how) {
  const AuctionState now = state;  // a listener may change `state`
  // `announced` moves on before the first signal goes out. A listener that changes the state and
  // calls this again is then compared with `now`, so the inner call raises only the new
  // differences and the outer one goes on with its own copies.
  const AuctionState before = std::exchange(announced, now);
  const auto hasEntered = [&](AuctionStatus phase) {
    return HasEntered(phase, StatusOf(before), StatusOf(now), how.FillsGaps);
  };

  if (now.status != before.status || how.RepeatsStart) KvDebug::Log("[AuctionRoom] Stats " + now.status);
  // After a rejoin the status is PLAY both before and now, which is no entry, so RepeatsStart has
  // to ask for the signal separately.
  if (hasEntered(AuctionStatus::PLAY) || (how.RepeatsStart && StatusOf(now) == AuctionStatus::PLAY))
    Dispatch(OnAuctionStartedSignal{GetRoomId()});
  // A lot that wasn't there before is compared with an empty record, so its first values count as
  // changes.
  for (int i = 0; i < std::ssize(now.lots); ++i) AnnounceLot(i, LotOf(before, i), now.lots[i], how.FillsGaps);
  for (const auto& [id, player] : now.players) AnnouncePlayer(id, PlayerOf(before, id), player);
  // The end comes after the lots and players, so listeners hear of the last sale before the match
  // closes. A jump from PLAY to REWARDS_ERROR passes FINISHED and raises both.
  if (hasEntered(AuctionStatus::FINISHED)) AnnounceFinish();
  if (hasEntered(AuctionStatus::REWARDS_ERROR)) AnnounceFailedRewards();
}

void AuctionRoomBase::AnnounceLot(int lotIndex, const LotState& before, const LotState& now, bool fillsGaps) {
  if (now.bidValue != before.bidValue) Dispatch(OnChangeBidValueSignal{now.bidValue, lotIndex});
  if (now.bidOwner != before.bidOwner) Dispatch(OnChangeBidOwnerSignal{now.bidOwner, lotIndex});
  if (now.dole != before.dole) Dispatch(OnChangeCountdownSignal{now.dole});
  const auto hasEntered = [&](LotStatus phase) {
    return HasEntered(phase, StatusOf(before), StatusOf(now), fillsGaps);
  };
  auto& board = GameServices::GetService<SignalBoard>();

  if (hasEntered(LotStatus::INSPECT)) {
    const OnLotInspectSignal inspect{lotIndex, System<Clock>().UtcNow()};
    Dispatch(inspect);
    board.Publish(inspect);
  }
  if (hasEntered(LotStatus::PLAY)) {
    Dispatch(OnLotStartedSignal{lotIndex, GetLotCount(), now.bidValue});
    // The published inspection goes once bidding starts. When both phases are entered in one call,
    // it is published and withdrawn within that call.
    board.Unpublish<OnLotInspectSignal>();
  }
  if (hasEntered(LotStatus::FINISHED)) {
    // The winner is looked up in the live `state`, not in `now`, and stays empty when the lot has
    // no owner among the players.
    const std::optional<PlayerData> winner = GetLotOwner(lotIndex);
    Dispatch(OnLotFinishedSignal{lotIndex, winner ? std::optional(winner->PlayerName) : std::nullopt});
  }
}

void AuctionRoomBase::AnnounceFinish() {
  Dispatch(OnAuctionFinishedSignal{});
  OnAuctionFinish();
}

void AuctionRoomBase::AnnounceFailedRewards() {
  OnRoomResultFailed();
  LogError("Failed to Send Rewards!");
}

}  // namespace Gavelon
