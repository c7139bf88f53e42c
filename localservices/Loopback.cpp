/*
 * Serves the services over HTTP on the loopback address, with one background thread that runs
 * every connection as a coroutine. Accept starts a Serve for each connection, which reads a
 * request, has Services handle it and sends the reply, until one side ends the connection.
 * Requests that can't be read or come from web pages go to Refuse, and upgrades go to the room
 * sockets. Since the handling of requests stays on that one thread, the state needs no lock; other
 * threads get to the services through Run.
 */
#include "localservices/Loopback.h"

#include <algorithm>
#include <boost/asio/as_tuple.hpp>
#include <boost/asio/awaitable.hpp>
#include <boost/asio/co_spawn.hpp>
#include <boost/asio/detached.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/use_awaitable.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http.hpp>
#include <chrono>
#include <future>
#include <limits>
#include <thread>

#include "localservices/RoomSockets.h"
#include "localservices/Route.h"

namespace LocalServices {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = boost::beast::http;
using Tcp = asio::ip::tcp;
using Request = http::request<http::string_body>;
using Parser = http::request_parser<http::string_body>;

// Makes an awaited operation return its error as the first value of a tuple instead of throwing
// it.
static constexpr auto ErrorAsValue = asio::as_tuple(asio::use_awaitable);

static std::chrono::nanoseconds Duration(double seconds) {
  // The cap keeps the number within 64 bits: 1e6 seconds are 1e15 nanoseconds, while 1e10 seconds
  // would be 1e19 and too many.
  return std::chrono::nanoseconds(static_cast<std::int64_t>(std::min(seconds, 1e6) * 1e9));
}

static Tcp::acceptor Listen(asio::io_context& context, int port) {
  try {
    return {context, Tcp::endpoint(asio::ip::address_v4::loopback(), static_cast<std::uint16_t>(port))};
  } catch (const boost::system::system_error& error) {
    // Adds the port to the message, which the system's error lacks.
    throw std::runtime_error("Port " + std::to_string(port) + ": " + error.code().message());
  }
}

// A guest's game keeps its data by the address, so a file has a port of its own. It lies below those that the system
// gives to outgoing connections.
static int UsualPort(const std::filesystem::path& file) { return 20000 + static_cast<int>(hash_value(file) % 10000); }

static Tcp::acceptor Listen(asio::io_context& context, int port, const std::filesystem::path& file) {
  // A port that was asked for is tried alone, and a failure reaches the caller. Without a file
  // there is no usual port, and 0 lets the system choose.
  if (port || file.empty()) return Listen(context, port);
  try {
    return Listen(context, UsualPort(file));
  } catch (const std::runtime_error&) {
    // The file's usual port is taken, so any free one has to do.
    return Listen(context, 0);
  }
}

static HttpRequest ToRequest(const Request& wire) {
  HttpRequest request{
      .Method = std::string(wire.method_string()), .Url = std::string(wire.target()), .Body = wire.body()};
  // Repeated fields stay separate entries, in the order in which they came.
  for (const auto& field : wire)
    request.Headers.push_back({std::string(field.name_string()), std::string(field.value())});
  return request;
}

static http::response<http::string_body> ToWire(DelayedResponse response, bool keepAlive) {
  http::response<http::string_body> wire;
  wire.result(static_cast<unsigned>(response.Status));
  // The method set replaces a field of the same name, so of two equal headers the last one is
  // sent.
  for (const HttpHeader& header : response.Headers) wire.set(header.Name, header.Value);
  wire.keep_alive(keepAlive);
  wire.body() = std::move(response.Body);
  // Derives the length header from the body, so it must follow the line that fills it.
  wire.prepare_payload();
  return wire;
}

// The error code for a request that can't be parsed; 0 when the client has gone and needs no response.
static int ErrorCodeOf(beast::error_code error) {
  if (error == http::error::body_limit) return 41300;
  if (error == http::error::header_limit) return 43100;
  // Any error of the HTTP library serves to get its category. Timeouts and broken connections
  // belong to other categories and yield 0.
  const bool broken = error.category() == http::make_error_code(http::error::bad_method).category();
  // These two belong to the category as well, but mean that the client closed the connection,
  // between requests or within one.
  return broken && error != http::error::end_of_stream && error != http::error::partial_message ? 40000 : 0;
}

// Whether a web page in a browser on this machine sends the request: it could act as the player. The browser names the
// page's site in "Origin", or in "Host" when the site's own name has been made to lead here.
static bool IsFromWebPage(const Request& request) {
  const std::string_view host = request[http::field::host];
  // A name without a dot, such as localhost, counts as ours, and so does a request without a host.
  // The port is cut off before the comparison.
  const bool isOurs = !host.contains('.') || host.substr(0, host.find(':')) == "127.0.0.1";
  return !isOurs || request.find(http::field::origin) != request.end();
}

// Members are built in the order of their declaration, and it matters: the acceptor needs the
// context, and the room sockets need the context, the services and the limits.
struct Loopback::Network {
  Network(const Settings& settings, LoopbackSettings network)
      : services(settings), limits(network), acceptor(Listen(context, network.Port, settings.File)) {
    // Asks the acceptor for the port, because the settings may have left the choice to the system.
    services.SetRoomPort(acceptor.local_endpoint().port());
    asio::co_spawn(context, Accept(), asio::detached);
    // Starts last, when all members exist: from here on the coroutines run on the other thread.
    thread = std::thread([this] { context.run(); });
  }

  ~Network() {
    // The thread must have ended before the members that it uses are destroyed.
    context.stop();
    thread.join();
  }

  asio::awaitable<void> Accept();
  asio::awaitable<void> Serve(beast::tcp_stream stream);
  asio::awaitable<beast::error_code> Read(beast::tcp_stream& stream, beast::flat_buffer& buffer, Parser& parser);
  asio::awaitable<bool> Reply(beast::tcp_stream& stream, DelayedResponse response, bool keepAlive);
  asio::awaitable<void> Refuse(beast::tcp_stream& stream, int code, std::string reason);

  Services services;
  LoopbackSettings limits;
  // The open connections. Accept counts them up and the end of each Serve counts them down, both
  // on the context's thread.
  int connections = 0;
  asio::io_context context{1};
  Tcp::acceptor acceptor;
  RoomSockets roomSockets{context, services, Duration(limits.Timeout)};
  std::thread thread;
};

asio::awaitable<void> Loopback::Network::Accept() {
  for (;;) {
    auto [error, socket] = co_await acceptor.async_accept(ErrorAsValue);
    if (error) {  // out of sockets, most likely: some will be free in a moment
      asio::steady_timer pause(context, std::chrono::milliseconds(100));
      co_await pause.async_wait(ErrorAsValue);
    } else if (connections < limits.MaxConnections) {
      // Counted before Serve starts and released in its completion handler, which also runs when
      // Serve ends with an exception. Above the limit nothing is started, and the socket closes as
      // it goes out of scope.
      ++connections;
      asio::co_spawn(context, Serve(beast::tcp_stream(std::move(socket))),
                     [this](std::exception_ptr) { --connections; });
    }
  }
}

asio::awaitable<void> Loopback::Network::Serve(beast::tcp_stream stream) {
  // Outlives the single request, as it may already hold the start of the next one. The parser can
  // read only one message, so each round makes a new one.
  beast::flat_buffer buffer;
  for (bool open = true; open;) {
    Parser parser;
    // One deadline for the wait and the whole request, header and body together.
    stream.expires_after(Duration(limits.Timeout));
    if (const beast::error_code error = co_await Read(stream, buffer, parser)) {
      if (const int code = ErrorCodeOf(error)) co_await Refuse(stream, code, "The request can't be read");
      co_return;
    }
    // Stands before the upgrade and the handling, so neither is open to a web page.
    if (IsFromWebPage(parser.get())) co_return co_await Refuse(stream, 40300, "Web pages can't use the services");
    // Hands over the stream and the request for good; this loop doesn't touch them again.
    if (RoomSockets::IsUpgrade(parser.get())) co_return co_await roomSockets.Serve(std::move(stream), parser.release());
    open = co_await Reply(stream, services.Handle(ToRequest(parser.get())), parser.get().keep_alive());
  }
}

// NOLINTBEGIN(cppcoreguidelines-avoid-reference-coroutine-parameters): Serve holds the arguments, and waits for each.
// Reads the header first, because the limit of the body depends on the route.
asio::awaitable<beast::error_code> Loopback::Network::Read(beast::tcp_stream& stream, beast::flat_buffer& buffer,
                                                           Parser& parser) {
  // The parser's own default limit could refuse a long body while the header is read, before the
  // route is known.
  parser.body_limit(std::numeric_limits<std::uint64_t>::max());
  const auto [error, size] = co_await http::async_read_header(stream, buffer, parser, ErrorAsValue);
  if (error) co_return error;
  const std::size_t limit = services.BodyLimit(parser.get().method_string(), parser.get().target());
  // The header was read without a limit, so a declared length is compared here. The limit set next
  // covers bodies that declare no length, such as chunked ones.
  if (parser.content_length().value_or(0) > limit) co_return http::error::body_limit;
  parser.body_limit(limit);
  if (parser.content_length().value_or(0) > MaxBody)
    buffer.reserve(1 << 16);  // else the body is read 512 bytes at a time
  co_return std::get<0>(co_await http::async_read(stream, buffer, parser, ErrorAsValue));
}

asio::awaitable<bool> Loopback::Network::Reply(beast::tcp_stream& stream, DelayedResponse response, bool keepAlive) {
  if (response.Delay > 0) {
    // The timer suspends only this connection, and the thread goes on serving the others.
    asio::steady_timer pause(context, Duration(response.Delay));
    co_await pause.async_wait(ErrorAsValue);
  }
  // Sends nothing. The false ends the loop in Serve, and the client sees its connection close
  // without a response.
  if (response.IsNetworkError()) co_return false;
  auto wire = ToWire(std::move(response), keepAlive);
  // Set anew, because reading and the pause have used up time of the earlier deadline.
  stream.expires_after(Duration(limits.Timeout));
  const auto [error, size] = co_await http::async_write(stream, wire, ErrorAsValue);
  co_return !error && keepAlive;
}

// Keeps reading after the response: closing a socket with unread bytes resets it, and the client would lose the
// response.
asio::awaitable<void> Loopback::Network::Refuse(beast::tcp_stream& stream, int code, std::string reason) {
  // The status is the code without its last two digits: 41300 is sent as 413.
  co_await Reply(stream, HttpResponse{.Status = code / 100, .Body = ErrorBody(code, reason)}, false);
  beast::error_code ignored;
  // Closes only the sending side, so the client sees the end of the response while its own data
  // can still arrive.
  stream.socket().shutdown(Tcp::socket::shutdown_send, ignored);
  // Set once for the whole loop, so a client that keeps sending can't hold the connection for more
  // than 2 seconds.
  stream.expires_after(Duration(std::min(limits.Timeout, 2.0)));
  std::vector<char> discarded(1 << 16);
  for (bool more = true; more;) {
    const auto [error, size] = co_await stream.async_read_some(asio::buffer(discarded), ErrorAsValue);
    // The end of the client's data, a broken connection and the deadline all arrive as errors and
    // end the loop.
    more = !error;
  }
}
// NOLINTEND(cppcoreguidelines-avoid-reference-coroutine-parameters)

Loopback::Loopback(const Settings& settings, LoopbackSettings network)
    : network(std::make_unique<Network>(settings, network)) {}
// Stands here because deleting a Network needs its complete type.
Loopback::~Loopback() = default;

// The port in use, which can differ from the one in the settings.
int Loopback::Port() const { return network->acceptor.local_endpoint().port(); }

// Runs the work on the network's thread, between the steps of its coroutines, and waits for it.
// The wait keeps the captured references valid, and get rethrows what the work has thrown. Don't
// call it from the network's own thread: it would wait for itself forever.
void Loopback::Run(const std::function<void(Services&)>& work) {
  std::packaged_task<void()> task([&] { work(network->services); });
  std::future<void> done = task.get_future();
  asio::post(network->context, std::move(task));
  done.get();
}

// The capture by reference is enough, as Run returns only after the trouble has been moved into
// the services.
void Loopback::Add(Trouble trouble) {
  Run([&](Services& services) { services.Add(std::move(trouble)); });
}
void Loopback::ClearTrouble() {
  Run([](Services& services) { services.ClearTrouble(); });
}

}  // namespace LocalServices
