#pragma once

#include <cstddef>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

// A connection to the room server, without a socket: two queues of text frames. README.md describes the frames.
//
//   Connection connection = services.Connect();
//   connection.Send(R"({"type":"join", ...})");
//   services.Step();
//   for (const std::string& frame : connection.TakeFrames()) ...
//   if (connection.CloseCode()) ...
//
// Rules:
// - The server reads frames, and notices a close, in its next step.
// - Frames that the server sent before a close can still be taken, so take them before looking at the code.
// - Destroying an open connection cuts it. A connection may outlive the services, which cut it when they end.

namespace LocalServices {

// The codes of a WebSocket's close.
struct CloseCodes {
  static constexpr int Normal = 1000;      // the client leaves with consent, or the server has nothing left for it
  static constexpr int Cut = 1006;         // the connection ends without a close frame
  static constexpr int Misbehaved = 1008;  // the client floods, or doesn't read
  static constexpr int Refused = 4000;     // the client gets no seat
};

inline constexpr std::size_t MaxClientFrame = 4096;  // bytes

// What both ends of a connection share. The server works on it directly.
struct Channel {
  bool IsOpen() const { return !CloseCode; }
  void Send(std::string frame) {
    if (IsOpen()) ToClient.push_back(std::move(frame));
  }
  void Close(int code) {
    if (IsOpen()) CloseCode = code;
  }

  std::vector<std::string> ToServer;
  std::vector<std::string> ToClient;
  std::optional<int> CloseCode;
};

// The client's end.
class Connection {
 public:
  explicit Connection(std::shared_ptr<Channel> shared) : channel(std::move(shared)) {}
  Connection(Connection&&) = default;
  ~Connection() {
    if (channel) Close(CloseCodes::Cut);
  }

  void Send(std::string frame) {
    if (channel->IsOpen()) channel->ToServer.push_back(std::move(frame));
  }
  std::vector<std::string> TakeFrames() { return std::exchange(channel->ToClient, {}); }

  void Close(int code) { channel->Close(code); }
  // The code of the side that closed first; nothing while the connection is open.
  std::optional<int> CloseCode() const { return channel->CloseCode; }

 private:
  std::shared_ptr<Channel> channel;
};

}  // namespace LocalServices
