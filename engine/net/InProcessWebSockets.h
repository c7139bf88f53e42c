#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/core/Event.h"
#include "engine/net/WebSocket.h"

namespace Engine {

// Connects sockets to a server in this process: the local game services, or a few lines of a test. The server gets the
// other end of each connection, as a WebSocket of its own.
//
//   std::optional<WebSocket> server;
//   runtime.Provide<IWebSockets, InProcessWebSockets>([&](const WebSocketAddress&, WebSocket end) {
//     server.emplace(std::move(end));
//   });
//   server->Send("hello");  // arrives in the next frame
//   server.reset();         // cuts the connection
//
// The end of the game drops all connections, with whatever they have not delivered yet.
class InProcessWebSockets final : public IWebSockets {
 public:
  using Handler = std::function<void(const WebSocketAddress&, WebSocket serverEnd)>;
  explicit InProcessWebSockets(Handler accept);
  ~InProcessWebSockets() override;

 private:
  struct Connection {
    std::shared_ptr<WebSocketQueues> Client, Server;
  };

  void Connect(const WebSocketAddress& address, std::shared_ptr<WebSocketQueues> queues) override;
  void Step();

  Handler handler;
  std::vector<Connection> connections;
  Subscription polling;
};

}  // namespace Engine
