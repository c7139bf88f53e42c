/*
 * Connects WebSockets to the services with coroutines. Serve accepts a client and reads its
 * frames, while two more coroutines write and ping; the three share a Session, which lives until
 * the last of them ends. Each step of the services wakes the waiting writers, which then fetch
 * their frames. Nothing here locks, so the context must run on a single thread.
 */
#include "localservices/RoomSockets.h"

#include <boost/asio/as_tuple.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>

namespace LocalServices {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = boost::beast::websocket;

// Errors come back as values, because a cancelled wait is the normal way to wake a writer and
// mustn't throw.
static constexpr auto ErrorAsValue = asio::as_tuple(asio::use_awaitable);
static constexpr std::chrono::milliseconds StepInterval(20);

struct RoomSockets::Session {
  websocket::stream<beast::tcp_stream, false> socket;
  Connection connection;
  bool hasPonged = true;
};

RoomSockets::RoomSockets(asio::io_context& context, Services& target, std::chrono::nanoseconds timeout)
    : services(target), patience(timeout), stepped(context, asio::steady_timer::time_point::max()) {
  // The loop never ends and uses this object, which must therefore outlive the running of the
  // context.
  asio::co_spawn(context, KeepStepping(), asio::detached);
}

bool RoomSockets::IsUpgrade(const Request& request) {
  return request.target() == "/rooms" && websocket::is_upgrade(request);
}

asio::awaitable<void> RoomSockets::KeepStepping() {
  asio::steady_timer pause(stepped.get_executor());
  for (;;) {
    pause.expires_after(StepInterval);
    co_await pause.async_wait(ErrorAsValue);
    Step();
  }
}

void RoomSockets::Step() {
  // The services go first, so that the woken writers find the frames of this step.
  services.Step();
  stepped.cancel();
}

asio::awaitable<void> RoomSockets::Serve(beast::tcp_stream stream, Request upgrade) {
  stream.expires_never();  // the WebSocket has its own time-outs
  // Sends small frames at once instead of letting TCP collect them.
  stream.socket().set_option(asio::ip::tcp::no_delay(true));
  decltype(Session::socket) socket(std::move(stream));
  socket.set_option(websocket::stream_base::timeout{
      .handshake_timeout = patience, .idle_timeout = websocket::stream_base::none(), .keep_alive_pings = false});
  socket.read_message_max(MaxClientFrame);
  // After a failed handshake the services never hear of the client, since Connect comes later.
  if (const auto [error] = co_await socket.async_accept(upgrade, ErrorAsValue); error) co_return;
  const auto session = std::make_shared<Session>(std::move(socket), services.Connect());
  asio::co_spawn(stepped.get_executor(), WriteFrames(session), asio::detached);
  asio::co_spawn(stepped.get_executor(), KeepPinging(session), asio::detached);
  co_await ReadFrames(session);
}

// The system's buffers can hold a whole match, so only a pong shows that the client reads. The stream's own pings would
// take any frame for a response.
asio::awaitable<void> RoomSockets::KeepPinging(std::shared_ptr<Session> session) {
  // Pongs are noticed only while a read is pending, which ReadFrames provides. Capturing the
  // shared pointer here would make the session own itself.
  session->socket.control_callback([&hasPonged = session->hasPonged](websocket::frame_type type, auto) {
    if (type == websocket::frame_type::pong) hasPonged = true;
  });
  asio::steady_timer pause(stepped.get_executor());
  // Each round needs a pong since the last ping. The flag starts as true, so the first ping is
  // always sent.
  while (std::exchange(session->hasPonged, false)) {
    pause.expires_after(patience);
    co_await session->socket.async_ping({}, ErrorAsValue);
    co_await pause.async_wait(ErrorAsValue);
  }
  // Closing the TCP socket makes the pending read fail, and ReadFrames then closes the services'
  // connection.
  beast::get_lowest_layer(session->socket).close();
}

asio::awaitable<void> RoomSockets::ReadFrames(std::shared_ptr<Session> session) {
  auto& [socket, connection, hasPonged] = *session;
  for (beast::flat_buffer frame;; frame.clear()) {
    const auto [error, size] = co_await socket.async_read(frame, ErrorAsValue);
    if (error) break;
    connection.Send(beast::buffers_to_string(frame.data()));
    // Handles the frame now instead of at the next regular step, up to 20 ms later.
    Step();
  }
  // Only a close frame with the normal code counts as leaving on purpose; a lost connection is a
  // cut.
  const bool consented = socket.reason().code == CloseCodes::Normal;
  connection.Close(consented ? CloseCodes::Normal : CloseCodes::Cut);
  Step();
}

asio::awaitable<void> RoomSockets::WriteFrames(std::shared_ptr<Session> session) {
  auto& [socket, connection, hasPonged] = *session;
  for (;;) {
    const std::vector<std::string> frames = connection.TakeFrames();
    // Checked only once no frames are left, so those queued before the close are still written.
    if (frames.empty() && connection.CloseCode()) break;
    if (frames.empty()) co_await stepped.async_wait(ErrorAsValue);
    // Awaiting each write keeps the order, and a stream allows only one write at a time.
    for (const std::string& frame : frames) co_await socket.async_write(asio::buffer(frame), ErrorAsValue);
  }
  const auto code = static_cast<std::uint16_t>(*connection.CloseCode());
  // A cut drops the TCP connection without a close frame; other codes are sent in one.
  if (code == CloseCodes::Cut)
    beast::get_lowest_layer(socket).close();
  else if (socket.is_open())
    co_await socket.async_close(code, ErrorAsValue);
}

}  // namespace LocalServices
