#pragma once

#include <string>
#include <vector>

#include "engine/net/SharedState.h"
#include "localservices/Services.h"
#include "localservices/rooms/AuctionState.h"

// For tests: a client of the room server, without the game.
//
//   TestBidder bidder(services, JoinFrame(player.RequestRoom()));
//   bidder.Command("AUCTION_LOT_READY");
//   bidder.Read();  // after each step of the services
//   EXPECT_EQ(bidder.State.players.size(), 4);

namespace LocalServices {

// The first frame for the seat that a response of matchmaking names.
inline std::string JoinFrame(const JsonDocument& response) {
  const JsonNode seat = response["reservation"];
  return JsonObject("type", "join", "roomId", seat["room"]["roomId"].Text(), "sessionId", seat["sessionId"].Text(),
                    "processId", seat["room"]["processId"].Text());
}

inline std::string CommandFrame(const std::string& command, const std::string& args = "{}") {
  return R"({"type":"message","message":{"command":")" + command + R"(","commandIndex":0,"args":)" + args + "}}";
}

class TestBidder {
 public:
  TestBidder(Services& target, std::string firstFrame) : Link(target.Connect()), services(target) {
    Send(std::move(firstFrame));
  }

  // Each steps the services and reads their frames.
  void Command(const std::string& command, const std::string& args = "{}") { Send(CommandFrame(command, args)); }
  void Send(std::string frame) {
    Link.Send(std::move(frame));
    services.Step();
    Read();
  }

  void Read() {
    for (const std::string& text : Link.TakeFrames()) {
      const JsonDocument frame(Frames.emplace_back(text));
      const std::string type = frame["type"].Text();
      if (type == "joined") {
        RoomId = frame["roomId"].Text();
        Id = frame["sessionId"].Text();
      }
      if (type == "joined" || type == "patch") ApplyPatch(State, frame[type == "patch" ? "patch" : "state"]);
      if (type == "message") Messages.push_back(ToJson(frame["message"]));
    }
  }

  const PlayerState& Self() { return State.players[Id]; }
  const LotState& Lot() const { return State.lots.at(State.currentLot); }

  Connection Link;
  std::string RoomId;
  std::string Id;  // the session id; empty when the join was refused
  AuctionState State;
  std::vector<std::string> Frames;  // all that it has read
  std::vector<std::string> Messages;

 private:
  Services& services;
};

}  // namespace LocalServices
