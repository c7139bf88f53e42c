/*
 * Checks the address of a connection and hands out a socket whose queues are shared with the
 * implementation behind Connect. The socket's methods just read and write those queues, so none of
 * them touches the network. A connection that can't start gets its End from Open, and Connect
 * isn't called.
 */
#include "engine/net/WebSocket.h"

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Encoding.h"
#include "engine/data/Text.h"

namespace Engine {

namespace {

// "ws://host:port/path", where port and path are optional.
std::optional<WebSocketAddress> ParseAddress(std::string_view url) {
  constexpr std::string_view Scheme = "ws://";
  // An address that EncodeAddress would change is refused: a line break in the path, for one,
  // would end the request line of the handshake.
  if (!url.starts_with(Scheme) || EncodeAddress(url) != url) return std::nullopt;
  url.remove_prefix(Scheme.size());
  WebSocketAddress address;
  const std::string_view server = url.substr(0, url.find('/'));
  if (server.size() < url.size()) address.Path = url.substr(server.size());
  address.Host = server.substr(0, server.rfind(':'));
  // Without a colon the host is the whole server part and the port stays 80. A port that is no
  // number becomes 0, which the range check refuses.
  if (address.Host != server) address.Port = ParseInt(server.substr(address.Host.size() + 1)).value_or(0);
  if (address.Host.empty() || address.Port < 1 || address.Port > 65535) return std::nullopt;
  return address;
}

}  // namespace

WebSocket::~WebSocket() {
  // A socket that was moved from has no queues.
  if (queues && !queues->CloseCode) queues->IsDropped = true;
}

void WebSocket::Send(std::string text) {
  if (!queues->CloseCode && !queues->End) queues->Outgoing.push_back(std::move(text));
}

void WebSocket::Close(int code) {
  if (!queues->CloseCode) queues->CloseCode = code;
}

std::optional<std::string> WebSocket::Receive() {
  if (queues->Incoming.empty()) return std::nullopt;
  std::string text = std::move(queues->Incoming.front());
  queues->Incoming.pop_front();
  return text;
}

std::optional<WebSocketEnd> WebSocket::End() const { return queues->Incoming.empty() ? queues->End : std::nullopt; }

WebSocket IWebSockets::Open(std::string_view url) {
  const auto queues = std::make_shared<WebSocketQueues>();
  const std::optional<WebSocketAddress> address = ParseAddress(url);
  if (!System<PlatformInfo>().HasNetwork)
    queues->End = {.Reason = "The device has no network"};
  else if (!address)
    queues->End = {.Reason = "The address isn't one of the form ws://host:port/path"};
  else
    Connect(*address, queues);
  return WebSocket(queues);
}

}  // namespace Engine
