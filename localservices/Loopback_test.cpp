#include "localservices/Loopback.h"

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <sys/socket.h>
#include <unistd.h>

#include "engine/data/Random.h"

namespace LocalServices {

// A client that may be as rude as it likes.
class Visitor {
 public:
  explicit Visitor(const Loopback& loopback) {
    sockaddr_in address{.sin_family = AF_INET,
                        .sin_port = htons(static_cast<std::uint16_t>(loopback.Port())),
                        .sin_addr = {htonl(INADDR_LOOPBACK)},
                        .sin_zero = {}};
    EXPECT_EQ(connect(handle, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
  }
  ~Visitor() { close(handle); }

  void Say(const std::string& bytes) { send(handle, bytes.data(), bytes.size(), MSG_NOSIGNAL); }
  void Finish() { shutdown(handle, SHUT_WR); }

  // All that comes until the other side hangs up.
  std::string Hear() {
    std::string heard;
    char buffer[4096];
    for (ssize_t size; (size = recv(handle, buffer, sizeof buffer, 0)) > 0;)
      heard.append(buffer, static_cast<std::size_t>(size));
    return heard;
  }

 private:
  int handle = socket(AF_INET, SOCK_STREAM, 0);
};

static std::string Ask(const Loopback& loopback, const std::string& request) {
  Visitor visitor(loopback);
  visitor.Say(request);
  return visitor.Hear();
}

static const std::string Values = "GET /remote-values HTTP/1.1\r\nConnection: close\r\n\r\n";

TEST(Loopback, AnswersOverRealConnections) {
  Loopback loopback({});
  const std::string answer = Ask(loopback, Values);
  EXPECT_TRUE(answer.starts_with("HTTP/1.1 200 OK\r\n")) << answer;
  EXPECT_TRUE(answer.contains("X-Corvane-ISO-Date: ")) << answer;
  EXPECT_TRUE(answer.contains("GameServerGroup")) << answer;

  Visitor visitor(loopback);
  visitor.Say("POST /identity/default/anonymous HTTP/1.1\r\nContent-Length: 2\r\n\r\n{}" + Values);
  const std::string both = visitor.Hear();
  EXPECT_TRUE(both.contains("idToken") && both.contains("GameServerGroup")) << "one connection serves several calls";
}

TEST(Loopback, TroubleReachesTheWire) {
  Loopback loopback({});
  loopback.Add({.Path = "/remote-values", .Drop = true});
  loopback.Add({.Path = "/remote-values", .Status = 503, .Body = "busy", .Delay = 0.01});
  EXPECT_EQ(Ask(loopback, Values), "");
  EXPECT_TRUE(Ask(loopback, Values).starts_with("HTTP/1.1 503"));
  loopback.Add({.Times = Trouble::Always, .Status = 500});
  loopback.ClearTrouble();
  EXPECT_TRUE(Ask(loopback, Values).starts_with("HTTP/1.1 200"));
}

TEST(Loopback, RefusesWhatItCannotRead) {
  Loopback loopback({});
  const auto startsWith = [&](const std::string& request, const std::string& status) {
    Visitor visitor(loopback);
    visitor.Say(request);
    visitor.Finish();
    const std::string answer = visitor.Hear();
    EXPECT_TRUE(answer.starts_with(status)) << request.substr(0, 60) << "\n" << answer;
  };
  startsWith("POST /identity/default/anonymous HTTP/1.1\r\nContent-Length: 100000000\r\n\r\n", "HTTP/1.1 413");
  startsWith("GET / HTTP/1.1\r\nX-Long: " + std::string(20'000, 'x') + "\r\n\r\n", "HTTP/1.1 431");
  startsWith("Good evening!\r\n\r\n", "HTTP/1.1 400");
}

TEST(Loopback, SlowAndNumerousClientsHarmNobody) {
  Loopback loopback({}, {.MaxConnections = 3, .Silence = 0.2});
  Visitor silent(loopback);
  Visitor slow(loopback);
  slow.Say("GET /remote-values HTT");
  EXPECT_TRUE(Ask(loopback, Values).starts_with("HTTP/1.1 200")) << "two who wait don't hold up a third";
  Visitor third(loopback);
  EXPECT_EQ(Ask(loopback, ""), "") << "one too many is sent away at once";
  EXPECT_EQ(silent.Hear() + slow.Hear() + third.Hear(), "") << "silence ends a connection";
  EXPECT_TRUE(Ask(loopback, Values).starts_with("HTTP/1.1 200"));
}

TEST(Loopback, SurvivesNoise) {
  Loopback loopback({});
  Random random(3);
  for (int i = 0; i < 300; ++i) {
    std::string noise = Values;
    for (int j = random.Int(1, 8); j > 0; --j) random.Pick(noise) = static_cast<char>(random.Int(0, 256));
    Visitor visitor(loopback);
    visitor.Say(noise);
    visitor.Finish();
    if (random.Chance(0.8f)) visitor.Hear();  // the others leave before the answer
  }
  EXPECT_TRUE(Ask(loopback, Values).starts_with("HTTP/1.1 200"));
}

}  // namespace LocalServices
