#include <atomic>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <gtest/gtest.h>
#include <thread>

#include "localservices/Loopback.h"
#include "localservices/TestPlayer.h"
#include "localservices/rooms/TestBidder.h"

namespace LocalServices {

namespace asio = boost::asio;
namespace beast = boost::beast;

// A blocking client on the port that matchmaking names, joined as a new player.
class SocketBidder {
 public:
  explicit SocketBidder(Loopback& loopback) {
    JsonDocument response;
    loopback.Run([&](Services& services) { response = TestPlayer(services).RequestRoom(); });
    socket.next_layer().connect({asio::ip::make_address(response["host"]["ip"].Text()),
                                 static_cast<std::uint16_t>(response["host"]["port"].Int())});
    socket.handshake("here", "/rooms");
    Send(JoinFrame(response));
    EXPECT_TRUE(Reads("joined"));
  }

  void Send(const std::string& frame) { socket.write(asio::buffer(frame)); }
  void Leave() { socket.close(beast::websocket::close_code::normal); }

  // Reads up to the first frame with this text in it. False when the connection ends first.
  bool Reads(std::string_view text) {
    for (beast::error_code error; !error;) {
      beast::flat_buffer frame;
      socket.read(frame, error);
      if (beast::buffers_to_string(frame.data()).contains(text)) return true;
    }
    return false;
  }
  // Reads to the end. 0 when there was no close frame.
  int CloseCode() { return Reads("the end") ? -1 : socket.reason().code; }

 private:
  asio::io_context context;
  beast::websocket::stream<asio::ip::tcp::socket, false> socket{context};
};

struct RoomSocketsTest : testing::Test {
  std::atomic<double> seconds = 0;
  Loopback loopback{{.SteadySeconds = [this] { return seconds.load(); }}};
};

TEST_F(RoomSocketsTest, EachKindOfEndReachesTheOtherSideAndTheOthersPlayOn) {
  SocketBidder cut(loopback);
  loopback.Add({.Room = RoomTrouble::Cut});
  EXPECT_EQ(cut.CloseCode(), 0);

  SocketBidder stayer(loopback);
  SocketBidder(loopback).Leave();
  EXPECT_TRUE(stayer.Reads("null")) << "the seat is free again";

  SocketBidder flooder(loopback);
  for (int i = 0; i < 1000; ++i) flooder.Send(CommandFrame("AUCTION_BID"));
  EXPECT_EQ(flooder.CloseCode(), CloseCodes::Misbehaved);
  EXPECT_TRUE(stayer.Reads(R"("connected":false)"));

  SocketBidder wordy(loopback);
  wordy.Send(std::string(MaxClientFrame + 1, ' '));
  EXPECT_EQ(wordy.CloseCode(), static_cast<int>(beast::websocket::close_code::too_big));

  seconds = 250;
  EXPECT_TRUE(stayer.Reads("REWARDS_SENT"));
  seconds = 1000;
  EXPECT_EQ(stayer.CloseCode(), CloseCodes::Normal);
}

TEST(RoomSocketsPings, AClientThatKeepsSendingAndNeverReadsIsCutAndOneThatReadsIsNot) {
  Loopback loopback({}, {.Timeout = 2});
  SocketBidder reader(loopback);
  std::jthread deaf([&] {
    SocketBidder bidder(loopback);
    const auto sendForTenSeconds = [&] {
      for (int i = 0; i < 100; ++i) {
        bidder.Send(CommandFrame("AUCTION_BID"));
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
      }
    };
    EXPECT_THROW(sendForTenSeconds(), boost::system::system_error);
  });
  EXPECT_TRUE(reader.Reads(R"("connected":false)"));
}

}  // namespace LocalServices
