/*
 * Runs the real client against a Beast server on the same computer, and the parsing of addresses
 * against the server in this process. The test's thread drives the client by running frames, while
 * a second thread serves the other end with blocking calls. A test passes the server's part to
 * Open as a function and then runs frames until a condition holds.
 */
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <future>
#include <gtest/gtest.h>
#include <thread>

#include "engine/core/Clock.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/net/BeastWebSockets.h"
#include "engine/net/InProcessWebSockets.h"

namespace Engine {
namespace {

namespace asio = boost::asio;
using asio::ip::tcp;
using Peer = boost::beast::websocket::stream<tcp::socket, false>;

// Empty when the connection has ended.
std::optional<std::string> Read(Peer& peer) {
  boost::beast::flat_buffer buffer;
  boost::system::error_code error;
  peer.read(buffer, error);
  return error ? std::nullopt : std::optional(boost::beast::buffers_to_string(buffer.data()));
}

class RealWebSocket : public testing::Test {
 protected:
  RealWebSocket() { runtime->Provide<IWebSockets, BeastWebSockets>(); }
  ~RealWebSocket() override { runtime.reset(); }  // ends the connections, and with them the server's thread

  // Opens a connection whose other end a function serves, on a thread.
  WebSocket Open(std::function<void(Peer&)> serve) {
    server = std::async(std::launch::async, [this, serve] {
      Peer peer(acceptor.accept());
      peer.accept();
      serve(peer);
    });
    return System<IWebSockets>().Open(Url());
  }
  std::string Url() const { return "ws://localhost:" + std::to_string(acceptor.local_endpoint().port()) + "/echo"; }

  // The game's clock stands still meanwhile.
  void RunUntil(const std::function<bool()>& condition) {
    // With a pause of 1 ms per frame, a wait gives up after 20 seconds or a little more. The
    // condition is called again after it has held, so it must still hold then.
    for (int i = 0; i < 20'000 && !condition(); ++i) {
      runtime->Frame(0);
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_TRUE(condition());
  }
  std::string Receive(WebSocket& socket) {
    RunUntil([&] { return socket.IsReadable(); });
    // Gives "end 4000" for a connection closed with that code, and an empty text if nothing came
    // in time.
    return socket.Receive().value_or(socket.End() ? "end " + std::to_string(socket.End()->Code) : "");
  }
  void RunUntilServerEnds() {
    RunUntil([&] { return server.wait_for(std::chrono::seconds(0)) == std::future_status::ready; });
  }

  asio::io_context io;
  tcp::acceptor acceptor{io, {asio::ip::address_v4::loopback(), 0}};
  // The future of std::async waits for its thread when it is destroyed. Declared after the
  // acceptor, it does so while the acceptor that the thread uses still exists.
  std::future<void> server;
  std::optional<Runtime> runtime{std::in_place};
};

TEST_F(RealWebSocket, CarriesTextsInOrderAndThenTheServersCloseCode) {
  WebSocket socket = Open([](Peer& peer) {
    for (int i = 0; i < 3; ++i) peer.write(asio::buffer(Read(peer).value_or("?")));
    peer.close(4000);
  });
  const std::string texts[] = {"first", std::string(300'000, 'x'), "ラスト"};
  for (const std::string& text : texts) socket.Send(text);
  // The server has finished its close by now, but no text has been taken yet. End() must hold back
  // the code 4000 until all three are.
  RunUntilServerEnds();
  EXPECT_FALSE(socket.End()) << "The end came before the messages";
  for (const std::string& text : texts) EXPECT_TRUE(Receive(socket) == text);
  EXPECT_EQ(Receive(socket), "end 4000");
}

TEST_F(RealWebSocket, ACloseOutlivesItsSocketAndDestroyingAloneDropsTheConnection) {
  for (const bool closes : {true, false}) {
    std::string seen;
    {
      WebSocket socket = Open([&](Peer& peer) {
        peer.write(asio::buffer(std::string("hello")));
        while (const auto text = Read(peer)) seen += *text + " ";
        seen += std::to_string(peer.reason().code);
      });
      EXPECT_EQ(Receive(socket), "hello");
      // No frame runs before the block ends, so "bye" is still queued when the socket is
      // destroyed. After Close() the server gets it and the code 1000; otherwise its read fails
      // and the reason's code stays 0.
      socket.Send("bye");
      if (closes) socket.Close();
    }
    // The server's thread writes to the text, so it may be read only after that thread has ended.
    RunUntilServerEnds();
    EXPECT_EQ(seen, closes ? "bye 1000" : "0");
  }
}

TEST_F(RealWebSocket, EveryFailureIsAnAbnormalClosure) {
  WebSocket dropped = Open([](Peer&) {});
  EXPECT_EQ(Receive(dropped), "end 1006");
  WebSocket oversized = Open([](Peer& peer) {
    boost::system::error_code ignored;
    // One byte more than 1 MB (1,048,576). The client may hang up during the write, hence the
    // ignored error.
    peer.write(asio::buffer(std::string((1 << 20) + 1, 'x')), ignored);
  });
  EXPECT_EQ(Receive(oversized).substr(0, 20), "end 1006");

  // Nobody calls accept for this connection, so its handshake stays unanswered. The first frame
  // stops short of the limit of 10 seconds, the second brings the sum to 10.1.
  WebSocket unanswered = System<IWebSockets>().Open(Url());
  runtime->Frame(9.9);
  EXPECT_FALSE(unanswered.End());
  runtime->Frame(0.2);
  EXPECT_TRUE(unanswered.End());

  // Taken before the acceptor closes, since a closed one has no local endpoint to ask for its
  // port.
  const std::string url = Url();
  acceptor.close();
  WebSocket refused = System<IWebSockets>().Open(url);
  EXPECT_EQ(Receive(refused), "end 1006");
}

TEST_F(RealWebSocket, PingsKeepAQuietPeerAndFindASilentOne) {
  std::atomic<int> pings = 0;
  std::promise<void> testEnded;
  // The future is shared because std::function needs a function that can be copied.
  WebSocket socket = Open([&, ended = testEnded.get_future().share()](Peer& peer) {
    peer.write(asio::buffer(std::string("hello")));
    peer.control_callback([&](auto, auto) { ++pings; });
    Read(peer);  // replies to pings until the client sends a text
    // Pings are answered inside a read, so from here on the peer is silent although its connection
    // stays open.
    ended.wait_for(std::chrono::seconds(30));
  });
  EXPECT_EQ(Receive(socket), "hello");
  for (int round = 1; round <= 3; ++round) {
    runtime->Frame(60);  // longer than any time-out, as when the device has slept
    RunUntil([&] { return pings == round; });
    RunUntil([frames = 0]() mutable { return ++frames > 300; });  // time for the pong to arrive
  }
  ASSERT_FALSE(socket.End());

  socket.Send("be silent");
  // Real time bounds the loop, as each frame moves the game's clock by 0.1 seconds however short
  // it really is.
  const double start = System<Clock>().RealTime();
  while (!socket.End() && System<Clock>().RealTime() < start + 10) runtime->Frame(0.1);
  EXPECT_EQ(socket.End().value_or(WebSocketEnd{.Code = 0}).Code, AbnormalClosure);
  testEnded.set_value();
}

TEST_F(RealWebSocket, AFloodDoesNotHoldUpAFrame) {
  WebSocket socket = Open([](Peer& peer) {
    for (int i = 0; i < 2000; ++i) peer.write(asio::buffer(std::string("x")));
    Read(peer);
  });
  int total = 0, mostInOneFrame = 0;
  RunUntil([&] {
    int count = 0;
    while (socket.Receive()) ++count;
    if (total == 0 && count > 0) std::this_thread::sleep_for(std::chrono::milliseconds(200));  // the rest piles up
    mostInOneFrame = std::max(mostInOneFrame, count);
    return (total += count) == 2000;
  });
  // At no more than 256 a frame, the 2000 messages take at least 8 frames.
  EXPECT_LE(mostInOneFrame, 256);
}

TEST(WebSocketAddresses, AreParsedOrRefused) {
  Runtime runtime;
  std::string reached;
  auto& sockets = runtime.Provide<IWebSockets, InProcessWebSockets>([&](const WebSocketAddress& address, WebSocket) {
    reached = address.Host + " " + std::to_string(address.Port) + " " + address.Path;
  });
  const std::pair<const char*, const char*> cases[] = {
      {"ws://a.example:2567/rooms?x=1:2", "a.example 2567 /rooms?x=1:2"},
      {"ws://a", "a 80 /"},
      {"wss://a", ""},
      {"ws://:80/", ""},
      {"ws://a:65536", ""},
      {"ws://a:b", ""},
      {"ws://a/\r\nCookie:x", ""}};
  // An empty second text stands for an address that never reaches the server; its socket must have
  // ended before any frame has run.
  for (const auto& [url, address] : cases) {
    reached.clear();
    const WebSocket socket = sockets.Open(url);
    EXPECT_EQ(reached, address) << url;
    EXPECT_EQ(socket.End().has_value(), reached.empty()) << url;
  }
  System<PlatformInfo>().HasNetwork = false;
  EXPECT_TRUE(sockets.Open("ws://a").End());
}

}  // namespace
}  // namespace Engine
