/*
 * Records what a match announces as plain text lines, so that a test can compare whole sequences.
 * The constructor subscribes to the dispatcher's signals, and AddEventsOf adds the events of one
 * room. Both write to the same list, which keeps their order relative to each other, and Take
 * empties it.
 */
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/data/Format.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/room/AuctionSignals.h"
#include "game/auction/room/IAuctionRoom.h"

namespace Gavelon {

// For tests: writes down the signals of a match, one line each.
class TestSignalLog : public Owner {
 public:
  using Lines = std::vector<std::string>;

  // The phases of the match and its lots.
  TestSignalLog() {
    On<OnAuctionStartedSignal>([](auto&) { return "start"; });
    On<OnAuctionFinishedSignal>([](auto&) { return "finish"; });
    On<OnLotInspectSignal>([](auto& lot) { return Format("inspect {0}", lot.LotIndex); });
    On<OnLotStartedSignal>([](auto& lot) { return Format("play {0}", lot.LotIndex); });
    On<OnLotFinishedSignal>([](auto& lot) { return Format("sold {0}", lot.LotIndex); });
  }

  // Separate from the constructor because these events belong to a room object, not to the
  // dispatcher. Call it before the events of interest are raised, since earlier ones leave no
  // line.
  void AddEventsOf(IAuctionRoom& room) {
    room.OnAuctionFinish.Listen(*this, [this] { lines.push_back("OnAuctionFinish"); });
    room.OnRoomDisconnect.Listen(*this, [this] { lines.push_back("OnRoomDisconnect"); });
    room.OnRoomResultFailed.Listen(*this, [this] { lines.push_back("OnRoomResultFailed"); });
  }

  template <class Signal>
  void On(auto describe) {
    // The dispatcher must already be registered with GameServices when the log is constructed. The
    // listener holds its own copy of describe, but points to this log.
    GameServices::GetService<SignalDispatcher>().AddListener<Signal>(
        *this, [this, describe](const Signal& signal) { lines.push_back(describe(signal)); });
  }

  // The lines since the last call.
  Lines Take() { return std::exchange(lines, {}); }

 private:
  Lines lines;
};

}  // namespace Gavelon
