#pragma once

#include <boost/asio/awaitable.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>
#include <chrono>
#include <memory>

#include "localservices/Services.h"

namespace LocalServices {

// The WebSocket half of Loopback: it carries frames between sockets and the services' connections, and steps the
// services, regularly and after each frame that arrives.
class RoomSockets {
 public:
  using Request = boost::beast::http::request<boost::beast::http::string_body>;

  // A client is pinged once in `timeout`, and is cut when it hasn't responded by the next time.
  RoomSockets(boost::asio::io_context& context, Services& target, std::chrono::nanoseconds timeout);

  static bool IsUpgrade(const Request& request);
  // Completes the handshake, and returns when the connection has ended.
  boost::asio::awaitable<void> Serve(boost::beast::tcp_stream stream, Request upgrade);

 private:
  struct Session;

  boost::asio::awaitable<void> KeepStepping();
  void Step();
  boost::asio::awaitable<void> KeepPinging(std::shared_ptr<Session> session);
  boost::asio::awaitable<void> ReadFrames(std::shared_ptr<Session> session);
  boost::asio::awaitable<void> WriteFrames(std::shared_ptr<Session> session);

  Services& services;
  std::chrono::nanoseconds patience;
  boost::asio::steady_timer stepped;  // never expires: each step cancels it, which wakes the writers
};

}  // namespace LocalServices
