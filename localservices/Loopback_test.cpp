/*
 * Drives the loopback server through real TCP sockets, so that broken, partial and silent requests
 * can be sent as well as valid HTTP. Each test starts its own server in this process. RawClient
 * writes bytes and reads whatever comes back, and Request wraps one whole exchange. Reading to the
 * end relies on the server closing the connection, so a request must ask for that, be refused, or
 * run into a time-out.
 */
#include "localservices/Loopback.h"

#include <algorithm>
#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/data/Random.h"
#include "engine/data/Text.h"
#include "testing/Folders.h"

namespace LocalServices {

// A client that sends any bytes, valid HTTP or not.
class RawClient {
 public:
  explicit RawClient(const Loopback& loopback) {
    // Port and address are in network byte order. The socket already exists here, since the
    // member's initializer runs before this body.
    sockaddr_in address{.sin_family = AF_INET,
                        .sin_port = htons(static_cast<std::uint16_t>(loopback.Port())),
                        .sin_addr = {htonl(INADDR_LOOPBACK)},
                        .sin_zero = {}};
    EXPECT_EQ(connect(handle, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  ~RawClient() { close(handle); }

  // Without MSG_NOSIGNAL, writing to a connection that the server has already closed would raise
  // SIGPIPE and end the test process.
  void Send(const std::string& bytes) { send(handle, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
  // Closes only the sending half: the server sees the end of the input, and its response can still
  // be read.
  void EndSending() { shutdown(handle, SHUT_WR); }

  // Blocks until something has arrived. Empty when the server has closed the connection.
  std::string Receive() {
    char buffer[4096];
    const ssize_t size = recv(handle, buffer, sizeof buffer, 0);
    // A failed recv returns -1, for example after a reset. It is raised to 0, so that it reads as
    // a closed connection and not as a huge size.
    return {buffer, static_cast<std::size_t>(std::max<ssize_t>(size, 0))};
  }
  // Blocks until the server closes the connection.
  std::string ReceiveAll() {
    std::string received;
    for (std::string part = Receive(); !part.empty(); part = Receive()) received += part;
    return received;
  }

 private:
  int handle = socket(AF_INET, SOCK_STREAM, 0);
};

// Blocks until the server closes the connection, not just until a response has arrived.
static std::string Request(const Loopback& loopback, const std::string& request) {
  RawClient client(loopback);
  client.Send(request);
  return client.ReceiveAll();
}

// "Connection: close" makes the server hang up after its response, which ends ReceiveAll without
// waiting for a time-out.
static const std::string Values = "GET /remote-values HTTP/1.1\r\nHost: here\r\nConnection: close\r\n\r\n";
static const std::string Upgrade =
    "GET /rooms HTTP/1.1\r\nHost: here\r\nConnection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\n"
    "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n";

TEST(Loopback, RespondsOverRealConnections) {
  Loopback loopback({});
  const std::string response = Request(loopback, Values);
  EXPECT_TRUE(response.starts_with("HTTP/1.1 200 OK\r\n")) << response;
  EXPECT_TRUE(response.contains("X-Corvane-ISO-Date: ")) << response;
  EXPECT_TRUE(response.contains("GameServerGroup")) << response;

  RawClient client(loopback);
  // The first request doesn't ask to close, so HTTP/1.1 keeps the connection open. Its
  // Content-Length of 2 covers just "{}", so the next byte begins the second request.
  client.Send("POST /identity/default/anonymous HTTP/1.1\r\nContent-Length: 2\r\n\r\n{}" + Values);
  const std::string both = client.ReceiveAll();
  EXPECT_TRUE(both.contains("idToken") && both.contains("GameServerGroup")) << "one connection serves several calls";
}

TEST(Loopback, TroubleReachesTheWire) {
  Loopback loopback({});
  // The two troubles must be used up in the order in which they were added: the first request gets
  // no byte at all, the second gets the 503.
  loopback.Add({.Path = "/remote-values", .Drop = true});
  loopback.Add({.Path = "/remote-values", .Status = 503, .Body = "busy", .Delay = 0.01});
  EXPECT_EQ(Request(loopback, Values), "");
  EXPECT_TRUE(Request(loopback, Values).starts_with("HTTP/1.1 503"));
  loopback.Add({.Times = Trouble::Always, .Status = 500});
  loopback.ClearTrouble();
  EXPECT_TRUE(Request(loopback, Values).starts_with("HTTP/1.1 200"));
}

TEST(Loopback, ServesAFileAtTheSamePortAgain) {
  const Testing::TemporaryFolder folder;
  const Settings settings{.File = folder.Path() / "services.db"};
  // The temporary server is destroyed at the end of this statement, which frees the port for the
  // next one.
  const int port = Loopback(settings).Port();
  EXPECT_EQ(Loopback(settings).Port(), port);
  // This server stays alive and holds the port, so the file's server has to choose another.
  const Loopback other({}, {.Port = port});
  EXPECT_NE(Loopback(settings).Port(), port) << "another program has taken it";
}

TEST(Loopback, RefusesWhatItCannotRead) {
  Loopback loopback({});
  const auto startsWith = [&](const std::string& request, const std::string& status) {
    RawClient client(loopback);
    client.Send(request);
    client.EndSending();
    const std::string response = client.ReceiveAll();
    EXPECT_TRUE(response.starts_with(status)) << request.substr(0, 60) << "\n" << response;
  };
  // The body is only announced and never sent, so the refusal must follow from the header alone.
  startsWith("POST /identity/default/anonymous HTTP/1.1\r\nContent-Length: 100000000\r\n\r\n", "HTTP/1.1 413");
  startsWith("GET / HTTP/1.1\r\nX-Long: " + std::string(20'000, 'x') + "\r\n\r\n", "HTTP/1.1 431");
  startsWith("Good evening!\r\n\r\n", "HTTP/1.1 400");
}

TEST(Loopback, RefusesWebPagesAndServesThisMachine) {
  Loopback loopback({});
  const std::pair<std::string, bool> cases[] = {
      {"Host: 127.0.0.1:8080", true},      {"Host: localhost", true},
      {"Host: shop.example:8080", false},  {"Host: 127.0.0.1.shop.example", false},
      {"Origin: http://localhost", false}, {"Host: 127.0.0.1\r\norigin: null", false},
  };
  for (const auto& [header, isServed] : cases) {
    SCOPED_TRACE(header);
    // The upgrade is tried too, because a refused page must get its 403 before any WebSocket
    // handshake.
    for (const auto& [request, status] : {std::pair(Values, "200"), std::pair(Upgrade, "101")}) {
      RawClient client(loopback);
      client.Send(Replace(request, "Host: here", header));
      // "HTTP/1.1 " has 9 characters and the status 3, hence 12. A single Receive is used since an
      // accepted WebSocket stays open.
      EXPECT_EQ(client.Receive().substr(0, 12), std::string("HTTP/1.1 ") + (isServed ? status : "403"));
    }
  }
}

TEST(Loopback, SlowAndNumerousClientsHarmNobody) {
  Loopback loopback({}, {.MaxConnections = 3, .Timeout = 0.2});
  RawClient silent(loopback);
  RawClient slow(loopback);
  slow.Send("GET /remote-values HTT");
  EXPECT_TRUE(Request(loopback, Values).starts_with("HTTP/1.1 200")) << "two idle clients don't block a third";
  // With the silent and the slow client this fills all 3 places, so the next connection is the one
  // above the limit.
  RawClient third(loopback);
  EXPECT_EQ(Request(loopback, ""), "") << "a connection above the limit is closed at once";
  EXPECT_EQ(silent.ReceiveAll() + slow.ReceiveAll() + third.ReceiveAll(), "") << "idle connections time out";
  // The time-outs must also have given the places back.
  EXPECT_TRUE(Request(loopback, Values).starts_with("HTTP/1.1 200"));
}

TEST(Loopback, PingsASilentWebSocketAndThenCutsIt) {
  Loopback loopback({}, {.Timeout = 0.2});
  // The client never answers the ping, so this returns when the server cuts it, after about 0.2
  // seconds.
  const std::string response = Request(loopback, Upgrade);
  EXPECT_TRUE(response.starts_with("HTTP/1.1 101")) << response;
  // 0x89 is a final ping frame and 0 its empty payload. The length 6 is explicit because the text
  // contains a null character: 4 for the blank line and 2 for the frame.
  EXPECT_TRUE(response.ends_with(std::string("\r\n\r\n\x89\0", 6))) << "a ping, and no close frame";
}

TEST(Loopback, SurvivesNoise) {
  Loopback loopback({});
  // The fixed seed repeats the same noise in each run.
  Random random(3);
  for (int i = 0; i < 300; ++i) {
    std::string noise = Values;
    // The number of replacements is drawn once, before the loop. They happen in place, so the
    // length of the request stays the same.
    for (int j = random.Int(1, 8); j > 0; --j) random.Pick(noise) = static_cast<char>(random.Int(0, 256));
    RawClient client(loopback);
    client.Send(noise);
    // Noise can damage the end of the header or the wish to close. Ending the input keeps the
    // server from waiting for more.
    client.EndSending();
    if (random.Chance(0.8f)) client.ReceiveAll();  // the others leave before the response
  }
  EXPECT_TRUE(Request(loopback, Values).starts_with("HTTP/1.1 200"));
}

}  // namespace LocalServices
