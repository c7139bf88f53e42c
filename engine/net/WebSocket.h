#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

// WebSocket connections that carry texts. The runtime provides the implementation: the real client (BeastWebSockets),
// or a server in this process, for tests (InProcessWebSockets).
//
//   WebSocket socket = System<IWebSockets>().Open("ws://127.0.0.1:8080/chat");
//   socket.Send("hello");                                   // waits in a queue until the connection is open
//   while (const auto text = socket.Receive()) Show(*text);  // once a frame
//   if (const auto end = socket.End()) LogInfo(end->Reason);
//
// Rules:
// - No call blocks, throws or calls back. Messages move in both directions at the start of a frame (Loop::Polling).
// - Every failure is an End() with the code AbnormalClosure: a bad address, a refused or broken connection, a message
//   of more than 1 MB, a peer that has been silent for 10 seconds although it was pinged. There is no TLS.
// - Close() sends what is queued and then the close frame, even if the socket is destroyed meanwhile. Destroying a
//   socket without it drops the connection, which the peer sees as an abnormal closure.

namespace Engine {

inline constexpr int NormalClosure = 1000;
inline constexpr int AbnormalClosure = 1006;

struct WebSocketEnd {
  int Code = AbnormalClosure;
  std::string Reason;  // for the log
};

// What a socket shares with the implementation that serves it.
struct WebSocketQueues {
  std::deque<std::string> Incoming;
  std::deque<std::string> Outgoing;
  std::optional<int> CloseCode;  // set by Close()
  bool IsDropped = false;        // the socket was destroyed without Close()
  std::optional<WebSocketEnd> End;
};

class WebSocket {
 public:
  explicit WebSocket(std::shared_ptr<WebSocketQueues> shared) : queues(std::move(shared)) {}
  WebSocket(WebSocket&&) = default;
  ~WebSocket();

  // Does nothing after Close() or the end of the connection.
  void Send(std::string text);
  void Close(int code = NormalClosure);

  // The next message, if one has arrived.
  std::optional<std::string> Receive();
  // How the connection has ended. Empty as long as there are messages to receive.
  std::optional<WebSocketEnd> End() const;
  // Whether Receive() or End() has something to return.
  bool IsReadable() const { return !queues->Incoming.empty() || queues->End; }

 private:
  std::shared_ptr<WebSocketQueues> queues;
};

struct WebSocketAddress {
  std::string Host;
  int Port = 80;
  std::string Path = "/";
};

class IWebSockets {
 public:
  static constexpr bool IsSystem = true;

  virtual ~IWebSockets() = default;
  WebSocket Open(std::string_view url);

 private:
  virtual void Connect(const WebSocketAddress& address, std::shared_ptr<WebSocketQueues> queues) = 0;
};

}  // namespace Engine
