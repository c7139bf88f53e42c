#pragma once

#include <exception>
#include <memory>
#include <string>

#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/room/AuctionRoom.h"

namespace Gavelon {

struct AuctionConnectionFailException : std::exception {
  const char* what() const noexcept override { return "There is no stored match to rejoin"; }
};

// Takes a seat in a match and keeps its room for the match's scene. It also stores how to get back to the seat, so that
// a match survives a restart of the game. Room and stored match are forgotten when the bidding is over: a screen that
// reads the room after that holds its own pointer.
class AuctionConnectionService : public Owner {
 public:
  explicit AuctionConnectionService(SignalDispatcher& dispatcher);

  // Reserves a seat for the selected character and joins the room. A power may be empty. Throws what matchmaking or the
  // join throws, and then changes nothing. Null if the player has given up meanwhile: the seat is then left again.
  Task<std::shared_ptr<AuctionRoom>> ConnectToNewRoom(std::string cityId, std::string power0, std::string power1);

  void GiveUp() { ++newestRequest; }

  // Whether a match is stored. It may have ended meanwhile.
  bool HasActiveAuction() const;
  // Rejoins the stored match. Throws AuctionConnectionFailException, or what the join throws; the match stays stored.
  Task<std::shared_ptr<AuctionRoom>> ReconnectToActiveRoom();
  // For the loading sequence: whether the stored match was rejoined and still runs. Forgets a match that has ended,
  // that is older than any match lasts, or whose seat the server doesn't know. A failure is logged.
  Task<bool> TryToReconnect();

  // Null also after OnRoomDisconnect, so a scene that opens too late for that event gets no dead room. The match stays
  // stored as long as the server keeps the seat.
  std::shared_ptr<AuctionRoom> GetConnectedRoom() const { return currentRoom; }
  // Forgets the room and the stored match. It doesn't leave the room.
  void DisposeCurrentRoom();

 private:
  Task<std::shared_ptr<AuctionRoom>> JoinThroughMatchmaking(std::string cityId, std::string power0, std::string power1);
  Task<std::shared_ptr<AuctionRoom>> JoinDevelopmentServer(std::string cityId, std::string power0, std::string power1);
  void SetCurrentRoom(std::shared_ptr<AuctionRoom> room);
  void ReleaseCurrentRoom();  // the match stays stored

  int newestRequest = 0;  // for a seat
  std::shared_ptr<AuctionRoom> currentRoom;
  Subscription currentRoomFinish;
  Subscription currentRoomDisconnect;
};

}  // namespace Gavelon
