#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "game/auction/room/AuctionState.h"

// The signals of a match. A room dispatches them after it has applied a whole patch, so its queries may be ahead of the
// signal: after a lost connection, by several lots. Player ids are session ids.

namespace Gavelon {

// ---- the match and its lots ----

// Only on the SignalBoard, until the player has seen the results. The lobby publishes it for a new match, and
// AuctionConnectionService for one that is rejoined.
struct AuctionArenaParams {
  std::string CityId;  // or the event's id
  bool IsEvent = false;
};

// Repeated after each rejoin of a match that is being played.
struct OnAuctionStartedSignal {
  std::string RoomId;
};

// The bidding is over; the rewards aren't confirmed yet.
struct OnAuctionFinishedSignal {};

// Also on the SignalBoard, until the bidding starts.
struct OnLotInspectSignal {
  int LotIndex = 0;
  DateTime StartInspectPhase;  // UTC, when this client saw the change
};

struct OnLotStartedSignal {
  int LotIndex = 0;
  int LotCount = 0;
  int InitialBid = 0;
};

struct OnLotFinishedSignal {
  int LotIndex = 0;
  std::optional<std::string> WinnerName;  // none when nobody has bid
};

struct XRayItem {
  std::string boxId;
  std::string itemId;
  int index = 0;  // the box's position among the lot's boxes
};
BOOST_DESCRIBE_STRUCT(XRayItem, (), (boxId, itemId, index))

// A skill reveals something about the current lot. Exactly one of the lists has entries.
struct OnLotEffectSignal {
  std::vector<std::string> highlight;  // item ids
  std::vector<XRayItem> xray;
};

// ---- bids ----

struct OnChangeBidOwnerSignal {
  std::string BidOwner;
  int LotIndex = 0;
};

struct OnChangeBidValueSignal {
  int BidValue = 0;
  int LotIndex = 0;
};

struct OnChangeCountdownSignal {
  int Dole = 0;  // 1: going once, 2: going twice
};

// ---- players ----

// Only on the SignalBoard: a skill of the local player has worked.
struct OnPlayerPassiveSkillSignal {
  std::string playerId;
  std::string skillId;
};

struct PlayerPowersChangedSignal {
  std::string playerId;
  std::vector<PowerState> powers;  // all of them
};

struct PlayerEffectsChangedSignal {
  std::string playerId;              // the affected player
  std::vector<EffectState> effects;  // all of them
};

struct OnArriveEmojiSignal {
  std::string playerId;
  std::string emojiId;
};

}  // namespace Gavelon
