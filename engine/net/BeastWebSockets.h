#pragma once

#include <memory>

#include "engine/net/WebSocket.h"

namespace Engine {

// Opens real connections. The frame loop polls them without blocking; only the address is looked up on a thread. Pings
// and time-outs follow the real time of the game's Clock.
class BeastWebSockets final : public IWebSockets {
 public:
  BeastWebSockets();
  ~BeastWebSockets() override;

 private:
  void Connect(const WebSocketAddress& address, std::shared_ptr<WebSocketQueues> queues) override;

  class Client;
  std::unique_ptr<Client> client;
};

}  // namespace Engine
