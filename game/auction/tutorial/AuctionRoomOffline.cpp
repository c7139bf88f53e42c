/*
 * Plays a whole match in memory by changing the inherited state and announcing each change, so
 * that listeners hear of it as they would of a server's patches. The constructor seats the
 * players, Connect builds the lots from their configurations, and the setters then drive phases,
 * bids and sales from outside. Lot changes go through ChangeLot, which finds the lot, edits it and
 * announces the result. Lots and their configurations share their indices, which the bid
 * increments rely on.
 */
#include "game/auction/tutorial/AuctionRoomOffline.h"

#include <functional>

#include "engine/core/Console.h"
#include "engine/data/Enum.h"
#include "engine/data/Format.h"
#include "engine/data/Random.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/config/BotConfig.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/items/ItemPriceCalculator.h"
#include "game/core/profile/PlayerProfile.h"

namespace Gavelon {

namespace {

constexpr int OpponentCount = 3;
constexpr int OpponentTrophies = 2;
constexpr int StartingMoney = 1000;

std::string OpponentId(int index) { return Format("enemy{0}", index); }

std::string OpponentName(int index, Random& random) {
  if (index == 0) return HardcodedContent::MortonQuillName;
  const auto& names = GameServices::GetService<BotConfigRepository>().GetConfig().names;
  // Without configured names, the opponents at index 1 and 2 become "Bidder 2" and "Bidder 3".
  return names.empty() ? Format("Bidder {0}", index + 1) : random.Pick(names);
}

// Leaves the id and the money unset; SeatPlayers fills them in for everybody.
PlayerState LocalPlayer() {
  const ProfileInfo profile = GameServices::GetService<PlayerProfile>().CachedProfileInfo();
  return {.name = profile.alias.empty() ? "You" : profile.alias,
          .character = profile.selectedCharacter.empty()
                           ? GameServices::GetService<CharacterModel>().GetSelectedCharacter()
                           : profile.selectedCharacter};
}

int ValueOf(const std::string& itemId, ItemQualityState state) {
  return GameServices::GetService<ItemPriceCalculator>().CalculateItemPrice(itemId, state);
}

// The key is for the map only, and ends in the entry's position.
template <class State>
void Append(OrderedMap<State>& map, const std::string& id, size_t position, State entry) {
  // The position keeps equal ids apart: two "lamp" items at 0 and 2 get the keys "lamp_0" and
  // "lamp_2". With the bare id, the second would overwrite the first.
  map[Format("{0}_{1}", id, position)] = std::move(entry);
}

}  // namespace

// ---- set-up ----

AuctionRoomOffline::AuctionRoomOffline(std::vector<OfflineLotConfig> lotConfigs, int playerTrophies)
    : offlineLotConfigs(std::move(lotConfigs)) {
  SeatPlayers(playerTrophies);
}

void AuctionRoomOffline::SeatPlayers(int playerTrophies) {
  Random random;
  for (int i = 0; i < OpponentCount; ++i)
    state.players[OpponentId(i)] = {
        .name = OpponentName(i, random), .character = Format("char{0}", i + 1), .trophies = OpponentTrophies};
  // The local player is seated last, after the opponents, and the queries that promise seating
  // order depend on this.
  state.players[GetSessionId()] = LocalPlayer();
  state.players[GetSessionId()].trophiesEarned = playerTrophies;
  // Runs after all seats are filled, because the assignments above replace whole entries and would
  // reset the id and the money.
  for (auto& [id, player] : state.players) {
    player.id = id;
    player.money = StartingMoney;
  }
}

Task<AuctionConnectionData> AuctionRoomOffline::Connect(std::string city, std::string, std::string) {
  cityId = std::move(city);
  // Appends to the state, so this is to be called once per room. The other two ways to join build
  // no lots. The lots must be in place before Announce, which reports the state as it is then.
  for (const OfflineLotConfig& config : offlineLotConfigs) state.lots.push_back(BuildLot(config));
  Announce(true);
  co_return {};
}

Task<AuctionConnectionData> AuctionRoomOffline::ConnectWithReservation(std::string, std::string city,
                                                                       bool isReconnect) {
  cityId = std::move(city);
  reconnected = isReconnect;
  Announce(true);
  co_return {};
}

Task<> AuctionRoomOffline::Reconnect(std::string, std::string) {
  reconnected = true;
  Announce(true);
  co_return;
}

LotState AuctionRoomOffline::BuildLot(const OfflineLotConfig& config) const {
  // With the default configuration the lot starts at 100 and the next bid is 150, so the first
  // bidder pays 150, not 100.
  LotState lot{.bidValue = config.BidInitialValue,
               .nextBidValue = config.BidInitialValue + config.BidIncrement,
               .randomSeed = config.RandomSeed};
  for (size_t i = 0; i < config.Items.size(); ++i) {
    const auto& [id, quality] = config.Items[i];
    Append(lot.items, id, i, {id, std::string(EnumName(quality))});
    lot.lotItemsPrice += ValueOf(id, quality);
  }
  for (size_t i = 0; i < config.Boxes.size(); ++i) {
    const auto& [id, fallback, quality] = config.Boxes[i];
    const ItemConfig* item = id.empty() ? nullptr : GameServices::GetService<ItemRepository>().GetConfig(id);
    // An unknown item is logged and its box left out, without adding to the price. The later boxes
    // keep their configured positions in their keys, so a gap in the numbers is normal. An empty
    // id is no error: it means an empty box, which takes its look from the fallback.
    if (!id.empty() && !item) {
      LogError("Invalid item Id! " + id);
      continue;
    }
    const std::string& boxId = item ? item->BoxId : fallback;
    Append(lot.boxes, boxId, i, {boxId, id, std::string(EnumName(quality))});
    lot.lotItemsPrice += ValueOf(id, quality);
  }
  return lot;
}

// ---- changes ----
// Each is announced by itself, as if it had come in a patch of its own.

void AuctionRoomOffline::Announce(bool repeatsStart) {
  AnnounceChanges({.RepeatsStart = repeatsStart, .FillsGaps = false});
}

void AuctionRoomOffline::ChangeLot(int lotIndex, const std::function<void(LotState&)>& change) {
  // A negative index other than CurrentLot becomes a huge unsigned number, so the one comparison
  // below rejects it as well as an index past the end. After the last sale CurrentLot also ends
  // there, and nothing is changed or announced.
  const auto index = static_cast<size_t>(lotIndex == CurrentLot ? GetCurrentLotIndex() : lotIndex);
  if (index >= state.lots.size()) return;
  // The change runs at once and before Announce, so callers can capture their locals by reference.
  change(state.lots[index]);
  Announce();
}

void AuctionRoomOffline::SetAuctionStatus(std::string auctionStatus) {
  state.status = std::move(auctionStatus);
  Announce();
}

// While the sale is announced, the sold lot is still the current one.
void AuctionRoomOffline::SetLotStatus(LotStatus status, int lotIndex) {
  const bool isSale = status == LotStatus::FINISHED;
  ChangeLot(lotIndex, [&](LotState& lot) {
    lot.status = EnumName(status);
    // A lot whose owner isn't among the players, such as one without a bid, costs nobody anything.
    // Otherwise the owner pays the standing bid: 1000 less 150 leaves 850. Every call with
    // FINISHED charges again, so a lot should be finished once.
    PlayerState* winner = isSale ? state.players.Find(lot.bidOwner) : nullptr;
    if (winner) winner->money -= lot.bidValue;
  });
  // The index may reach the lot count but not pass it: with 3 lots it stops at 3, which Bid and
  // ChangeLot treat as no current lot.
  if (!isSale || GetCurrentLotIndex() >= GetLotCount()) return;
  // This step and the reset of the last bids aren't announced here; they show up with the next
  // announced change.
  ++state.currentLot;
  for (auto& [id, player] : state.players) player.lastBid = 0;
}

void AuctionRoomOffline::SetLotBidOwner(std::string owner, int lotIndex) {
  ChangeLot(lotIndex, [&](LotState& lot) { lot.bidOwner = std::move(owner); });
}

void AuctionRoomOffline::SetLotBidValue(int value, int lotIndex) {
  ChangeLot(lotIndex, [&](LotState& lot) {
    lot.bidValue = value;
    // The lot's offset in the vector is its index, already resolved from CurrentLot, and selects
    // the matching configuration. The next bid grows from its own old value: from 100 and 150, a
    // bid of 150 with an increment of 50 leads to 150 and 200.
    lot.nextBidValue += offlineLotConfigs[static_cast<size_t>(&lot - state.lots.data())].BidIncrement;
  });
}

void AuctionRoomOffline::SetLotDole(int dole, int lotIndex) {
  ChangeLot(lotIndex, [=](LotState& lot) { lot.dole = dole; });
}

// ---- bids ----

void AuctionRoomOffline::SendBid() { Bid(GetSessionId(), "SendBid"); }

void AuctionRoomOffline::SetEnemyBid(int enemyIndex) {
  // Bid looks the bidder up with operator[], which would add a new player for an id that has no
  // seat.
  if (enemyIndex < 0 || enemyIndex >= OpponentCount)
    return KvDebug::LogError("[AuctionRoomOffline] Enemy index out of bounds. [0..2]");
  Bid(OpponentId(enemyIndex), "SetEnemyBid");
}

void AuctionRoomOffline::Bid(const std::string& bidder, std::string_view caller) {
  if (GetCurrentLotIndex() >= GetLotCount())
    return KvDebug::LogError(Format("[AuctionRoomOffline][{0}] Could not get current lot.", caller));
  // Read first, because SetLotBidValue raises the next bid.
  const int value = GetNextBidValue();
  state.players[bidder].lastBid = value;
  // The price and the owner are announced separately, so listeners briefly see the new price with
  // the previous owner. The bidder's last bid is set before both and is already in the state at
  // the first announcement.
  SetLotBidValue(value, CurrentLot);
  SetLotBidOwner(bidder, CurrentLot);
}

}  // namespace Gavelon
