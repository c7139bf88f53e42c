/*
 * Runs WebSocket connections on an asio context that the frame loop polls, so their handlers run
 * inside Client::Poll, on the thread that calls it. A Connection goes from lookup to TCP connect
 * and handshake, then keeps one read pending while Flush writes one message at a time. It shares a
 * WebSocketQueues with the socket: it takes messages from Outgoing, adds to Incoming and sets End.
 * End is set once; after that, completed operations start nothing new, and Step drops the
 * connection.
 */
#include "engine/net/BeastWebSockets.h"

#include <boost/asio/connect.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <future>
#include <thread>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Loop.h"
#include "engine/core/Runtime.h"

namespace Engine {

namespace {

namespace asio = boost::asio;
namespace websocket = boost::beast::websocket;
using asio::ip::tcp;
using Error = boost::system::error_code;

// In bytes, so 1 MiB. A longer incoming message fails the read, which ends the connection.
constexpr std::size_t MessageLimit = 1 << 20;
constexpr double PingAfter = 4;  // seconds of silence
// Counted from the ping and not from the last message, so that a device that has slept gives its peer a chance.
constexpr double ReplyTimeout = 5;
constexpr double ConnectTimeout = 10;
constexpr int HandlersPerFrame = 256;  // a peer that floods us can't hold up the frame

double Now() { return System<Clock>().RealTime(); }

// Looks the address up on a detached thread. With asio's own lookup, a silent name server would keep the game from
// quitting, and further connections from opening.
struct Lookup {
  Error error;
  tcp::resolver::results_type endpoints;
};
// Host and port are copied, because the thread may outlive the connection. Dropping the future
// doesn't wait for the thread, as it would with std::async.
std::future<Lookup> Resolve(const WebSocketAddress& address) {
  std::packaged_task<Lookup()> lookup([host = address.Host, port = std::to_string(address.Port)] {
    asio::io_context io;
    Lookup found;
    found.endpoints = tcp::resolver(io).resolve(host, port, found.error);
    return found;
  });
  std::future<Lookup> result = lookup.get_future();
  std::thread(std::move(lookup)).detach();
  return result;
}

class Connection : public std::enable_shared_from_this<Connection> {
 public:
  Connection(asio::io_context& io, std::shared_ptr<WebSocketQueues> shared) : queues(std::move(shared)), stream(io) {
    stream.read_message_max(MessageLimit);
    stream.control_callback([this](websocket::frame_type, auto) { OnSignOfLife(); });
  }

  void Open(WebSocketAddress server) {
    address = std::move(server);
    lookup = Resolve(address);
  }

  void ConnectWhenResolved() {
    // Step calls this in each frame. get() leaves the future invalid, so the connecting starts
    // once.
    if (!lookup.valid() || lookup.wait_for(std::chrono::seconds(0)) != std::future_status::ready) return;
    const auto [error, endpoints] = lookup.get();
    if (error) return Fail(error);
    asio::async_connect(stream.next_layer(), endpoints, Then(&Connection::OnConnected));
  }

  // Starts writing what the socket has queued.
  void Flush() {
    if (queues->IsDropped) return Finish({.Reason = "The connection was dropped"});
    // Beast allows one write at a time, and OnWritten calls Flush again for the next. CloseCode
    // waits until Outgoing is empty, so queued messages go out before the close.
    if (!isOpen || isWriting || isClosing) return;
    if (!queues->Outgoing.empty())
      Write();
    else if (queues->CloseCode)
      Close();
  }

  void CheckTimeouts() {
    if (deadline && Now() >= *deadline) return Finish({.Reason = "The server doesn't respond"});
    // With the last sign of life at 100 s, the ping is due at 104 and the connection ends at 109
    // unless something arrives.
    if (deadline || HasEnded() || Now() < lastHeard + PingAfter) return;
    deadline = Now() + ReplyTimeout;
    // While a ping is still being written, no second one is started, since Beast allows one at a
    // time.
    if (!std::exchange(isPinging, true)) stream.async_ping({}, Then(&Connection::OnPinged));
  }

  // Closing the socket aborts the pending operations. Their handlers then run from Poll and let go
  // of the connection.
  void Finish(WebSocketEnd end) {
    if (HasEnded()) return;
    queues->End = std::move(end);
    Error ignored;
    stream.next_layer().close(ignored);
  }

  bool HasEnded() const { return queues->End.has_value(); }

 private:
  // The completion handler of an operation: it calls `next` after a success, and ends the connection after an error.
  template <class... Results>
  struct Handler {
    void operator()(Error error, Results... results) const {
      if (error) Self->Fail(error);
      if (!Self->HasEnded()) (Self.get()->*Next)(results...);
    }
    std::shared_ptr<Connection> Self;
    void (Connection::*Next)(Results...);
  };
  template <class... Results>
  Handler<Results...> Then(void (Connection::*next)(Results...)) {
    return {shared_from_this(), next};
  }

  void OnConnected(const tcp::endpoint&) {
    Error ignored;
    stream.next_layer().set_option(tcp::no_delay(true), ignored);
    stream.async_handshake(address.Host + ":" + std::to_string(address.Port), address.Path, Then(&Connection::OnOpen));
  }

  void OnOpen() {
    isOpen = true;
    Read();
    Flush();
  }

  void Read() {
    // After the handshake, this also clears the deadline set by ConnectTimeout.
    OnSignOfLife();
    stream.async_read(buffer, Then(&Connection::OnRead));
  }

  void OnRead(std::size_t) {
    queues->Incoming.push_back(boost::beast::buffers_to_string(buffer.data()));
    // async_read appends, so the next message would otherwise begin with this one.
    buffer.clear();
    Read();
  }

  // Messages and control frames, the pong among them, get here and call off the time-out. During a
  // close the deadline stays, so a peer that keeps sending can't delay the end.
  void OnSignOfLife() {
    lastHeard = Now();
    if (!isClosing) deadline.reset();
  }

  void OnPinged() { isPinging = false; }

  void Write() {
    isWriting = true;
    // The buffer only points at the queued text, so the message stays in the queue until
    // OnWritten.
    stream.async_write(asio::buffer(queues->Outgoing.front()), Then(&Connection::OnWritten));
  }

  void OnWritten(std::size_t) {
    isWriting = false;
    queues->Outgoing.pop_front();
    Flush();
  }

  void Close() {
    isClosing = true;
    deadline = Now() + ReplyTimeout;
    stream.async_close(websocket::close_reason(*queues->CloseCode), Then(&Connection::OnClosed));
  }

  void OnClosed() { Finish({*queues->CloseCode, "The connection was closed"}); }

  // A close frame also ends the pending operations with an error. Its code then counts.
  void Fail(Error error) {
    const int code = stream.reason().code;
    Finish({code == websocket::close_code::none ? AbnormalClosure : code, error.message()});
  }

  std::shared_ptr<WebSocketQueues> queues;
  WebSocketAddress address;
  std::future<Lookup> lookup;
  websocket::stream<tcp::socket, false> stream;
  boost::beast::flat_buffer buffer;
  double lastHeard = Now();
  std::optional<double> deadline = Now() + ConnectTimeout;  // while a reply is due
  bool isOpen = false;
  bool isWriting = false;
  bool isPinging = false;
  bool isClosing = false;
};

}  // namespace

class BeastWebSockets::Client {
 public:
  ~Client() {
    for (const auto& connection : connections) connection->Finish({.Reason = "The game has ended"});
    Poll();  // the aborted operations release their connections
  }

  void Connect(const WebSocketAddress& address, std::shared_ptr<WebSocketQueues> queues) {
    connections.emplace_back(std::make_shared<Connection>(io, std::move(queues)))->Open(address);
  }

 private:
  void Step() {
    if (connections.empty()) return;
    for (const auto& connection : connections) {
      connection->ConnectWhenResolved();
      connection->Flush();
    }
    Poll();
    // Comes after Poll, so that a reply that arrived during a long frame counts before the
    // time-out does.
    for (const auto& connection : connections) connection->CheckTimeouts();
    if (std::erase_if(connections, [](const auto& connection) { return connection->HasEnded(); })) Poll();
  }

  void Poll() {
    // A context that ran out of work stays stopped, and poll_one would do nothing without this.
    io.restart();
    for (int count = 0; count < HandlersPerFrame && io.poll_one();) ++count;
  }

  // Declared before the connections, so it is destroyed after the vector that holds them.
  asio::io_context io;
  std::vector<std::shared_ptr<Connection>> connections;
  Subscription polling = System<Loop>().Polling.Listen([this] { Step(); });
};

BeastWebSockets::BeastWebSockets() : client(std::make_unique<Client>()) {}
BeastWebSockets::~BeastWebSockets() = default;

void BeastWebSockets::Connect(const WebSocketAddress& address, std::shared_ptr<WebSocketQueues> queues) {
  client->Connect(address, std::move(queues));
}

}  // namespace Engine
