/*
 * Pairs each client's queues with a new set for the server, whose end goes to the handler. The
 * Loop's Polling event runs Step, which moves messages both ways and then forgets the connections
 * that have ended.
 */
#include "engine/net/InProcessWebSockets.h"

#include <algorithm>
#include <iterator>

#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"

namespace Engine {

namespace {

WebSocketEnd Dropped() { return {.Reason = "The connection was dropped"}; }

// Messages move before the end is set, so those sent ahead of a close still arrive. A drop
// overrides a close.
void Deliver(WebSocketQueues& from, WebSocketQueues& to) {
  std::ranges::move(from.Outgoing, std::back_inserter(to.Incoming));
  from.Outgoing.clear();
  if (from.CloseCode) from.End = to.End = {*from.CloseCode, "The connection was closed"};
  if (from.IsDropped) from.End = to.End = Dropped();
}

}  // namespace

InProcessWebSockets::InProcessWebSockets(Handler accept)
    : handler(std::move(accept)), polling(System<Loop>().Polling.Listen([this] { Step(); })) {}

InProcessWebSockets::~InProcessWebSockets() {
  for (const auto& [client, server] : connections) client->End = server->End = Dropped();
}

void InProcessWebSockets::Connect(const WebSocketAddress& address, std::shared_ptr<WebSocketQueues> queues) {
  const auto server = std::make_shared<WebSocketQueues>();
  connections.push_back({std::move(queues), server});
  handler(address, WebSocket(server));
}

void InProcessWebSockets::Step() {
  for (const auto& [client, server] : connections) {
    Deliver(*client, *server);
    // Once the client's side has ended the connection, the server's pending messages stay behind
    // and its own close can't replace that end.
    if (!server->End) Deliver(*server, *client);
  }
  // Deliver sets the end on both sides, so looking at the client's is enough.
  std::erase_if(connections, [](const Connection& connection) { return connection.Client->End.has_value(); });
}

}  // namespace Engine
