/*
 * Tests CurlHttp over real loopback sockets, and InProcessHttp without any. A TinyServer answers
 * on its own thread with the handler a test gives it, while a Game owns the Runtime and runs
 * frames on the test's thread until the response is there. The seconds passed to Frame stand for
 * game time, so a time-out of 15 seconds is tested without waiting for it. A test that uses both
 * creates the server first, so that the Game is destroyed first and its connections are closed
 * before the server joins its thread.
 */
#include <arpa/inet.h>
#include <atomic>
#include <chrono>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <netdb.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Waits.h"
#include "engine/data/Encoding.h"
#include "engine/net/CurlHttp.h"
#include "engine/net/InProcessHttp.h"

// Replaces the C library's function, which curl calls on a thread: looking up this one host takes 3 seconds.
extern "C" int getaddrinfo(const char* host, const char* service, const addrinfo* hints, addrinfo** result) {
  // The delay is twice the 1.5 seconds that the test of the silent name server allows, so waiting
  // for this lookup anywhere would fail it.
  if (host && std::string_view(host) == "silent.test") {
    std::this_thread::sleep_for(std::chrono::seconds(3));
    return EAI_AGAIN;
  }
  // RTLD_NEXT finds the definition that comes after this one in the search order. A plain call by
  // name would end up here again.
  static const auto lookUp = reinterpret_cast<decltype(&getaddrinfo)>(dlsym(RTLD_NEXT, "getaddrinfo"));
  return lookUp(host, service, hints, result);
}

namespace Engine {
namespace {

// Reads requests on a thread, one connection after another, and lets a function write the responses.
class TinyServer {
 public:
  // False closes the connection.
  using Handler = std::function<bool(int client, const std::string& request)>;

  explicit TinyServer(Handler written) : handler(std::move(written)), listener(socket(AF_INET, SOCK_STREAM, 0)) {
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    socklen_t size = sizeof(address);
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    listen(listener, 8);
    // The port was left at 0, so the system has picked a free one, which is read back here for the
    // URL.
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    url = "http://127.0.0.1:" + std::to_string(ntohs(address.sin_port));
    // Started last, when the socket listens and the members that Serve uses are set.
    thread = std::thread([this] { Serve(); });
  }
  // The client must be gone, or its open connection keeps the thread.
  ~TinyServer() {
    // Wakes the thread from accept, which then fails and ends Serve. The listener is closed after
    // the join, so its number can't be given to another socket while the thread still uses it.
    shutdown(listener, SHUT_RDWR);
    thread.join();
    close(listener);
  }

  std::string url;
  // Atomic, because the server's thread counts while the test reads.
  std::atomic<int> connections = 0;
  std::atomic<int> requests = 0;

 private:
  // Handles one connection until the client closes it or the handler returns false. Further
  // connections wait in the listener's queue meanwhile, so a test can't have two of them answered
  // side by side.
  void Serve() {
    for (int client = 0; (client = accept(listener, nullptr, nullptr)) >= 0; close(client)) {
      ++connections;
      for (std::string request; !(request = Read(client)).empty();) {
        ++requests;
        if (!handler(client, request)) break;
      }
    }
  }

  // Returns one request with its body, or an empty string when the connection has ended, even in
  // the middle of a request.
  static std::string Read(int client) {
    std::string request;
    char buffer[4096];
    while (true) {
      if (const size_t end = request.find("\r\n\r\n"); end != std::string::npos) {
        const size_t length = request.find("Content-Length: ");
        const size_t body = length == std::string::npos ? 0 : std::stoul(request.substr(length + 16));
        // The 4 is the blank line's "\r\n\r\n". With a body of 3 bytes, the request is complete at
        // end + 7 bytes.
        if (request.size() >= end + 4 + body) return request;
      }
      const ssize_t count = recv(client, buffer, sizeof(buffer), 0);
      if (count <= 0) return {};
      request.append(buffer, static_cast<size_t>(count));
    }
  }

  Handler handler;
  int listener;
  std::thread thread;
};

// False when the client has gone. Without MSG_NOSIGNAL, writing to a closed connection would raise
// SIGPIPE and end the whole test program.
bool Write(int client, std::string_view text) {
  return send(client, text.data(), text.size(), MSG_NOSIGNAL) == static_cast<ssize_t>(text.size());
}

class Game {
 public:
  Game() { http = &runtime.Provide<IHttp, CurlHttp>(); }

  HttpResponse Send(HttpRequest request) {
    const auto response = http->Send(std::move(request));
    // Holds for refused requests too, whose failure CurlHttp posts to the loop.
    EXPECT_TRUE(response.IsRunning()) << "A response came inside the call";
    // A round waits up to 10 ms, so a request gets about 50 seconds before the test gives up. The
    // frames add no game time.
    for (int i = 0; i < 5000 && response.IsRunning(); ++i) {
      http->WaitForActivity(10);
      runtime.Frame(0);
    }
    return response.HasSucceeded() ? response.Result() : NetworkError("The request never ended");
  }

  Runtime runtime;
  CurlHttp* http;
};

TEST(CurlHttp, SendsExactlyWhatItIsGivenAndKeepsTheConnection) {
  // The server's thread writes it before it responds, and the test reads it after the response has
  // arrived.
  std::string received;
  TinyServer server([&](int client, const std::string& request) {
    received = request;
    // The spaces around "today" check that the value is trimmed.
    return Write(client, "HTTP/1.1 404 Not Found\r\nX-Date:  today \r\nContent-Length: 4\r\n\r\ngone");
  });
  Game game;
  // The body's length is given as 3, because the string would otherwise end at the zero byte.
  const auto response = game.Send({.Method = "POST",
                                   .Url = server.url + "/a b?x=1",
                                   .Headers = {{"B-First", "1"}, {"A-Second", ""}, {"Accept", "text/plain"}},
                                   .Body = std::string("{\0}", 3)});
  // Compares the whole request, so a header that curl adds by itself, such as a Content-Type for
  // the POST, would fail the test. The header with the empty value must arrive as well.
  EXPECT_EQ(received, "POST /a%20b?x=1 HTTP/1.1\r\nHost: " + server.url.substr(7) +
                          "\r\nB-First: 1\r\nA-Second:\r\nAccept: text/plain\r\nContent-Length: 3\r\n\r\n" +
                          std::string("{\0}", 3));
  EXPECT_EQ(response.Status, 404);
  EXPECT_EQ(response.Body, "gone");
  EXPECT_EQ(response.Header("x-date"), "today");
  EXPECT_EQ(response.Header("absent"), std::nullopt);

  game.Send({.Method = "PUT", .Url = server.url + "/empty"});
  EXPECT_NE(received.find("PUT /empty"), std::string::npos);
  EXPECT_NE(received.find("Content-Length: 0\r\n"), std::string::npos);
  // Plain dots would make curl shorten the path to /login. Encoded, they must reach the server as
  // they are.
  game.Send({.Url = server.url + "/users/" + PercentEncode("..") + "/login"});
  EXPECT_TRUE(received.starts_with("GET /users/%2E%2E/login ")) << received;
  game.Send({.Url = server.url});
  EXPECT_EQ(received, "GET / HTTP/1.1\r\nHost: " + server.url.substr(7) + "\r\n\r\n");
  // The four requests above went over one connection.
  EXPECT_EQ(server.connections, 1);
}

TEST(CurlHttp, ReportsEveryFailureAsANetworkError) {
  TinyServer server([](int client, const std::string& request) {
    // Announces 100 bytes but sends 4 before the connection closes.
    if (request.contains("/half")) Write(client, "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
    if (request.contains("/redirect"))
      Write(client,
            "HTTP/1.1 302 Found\r\nLocation: /elsewhere\r\nConnection: close\r\nContent-Length: 5\r\n\r\nthere");
    if (request.contains("/elsewhere"))
      Write(client, "HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: 4\r\n\r\nhere");
    if (request.contains("/huge")) {
      Write(client, "HTTP/1.1 200 OK\r\n\r\n");
      const std::string megabyte(1 << 20, 'x');
      // BodyLimit is 100 MiB, so the 101st megabyte is certain to exceed it. The loop ends early
      // once the client has hung up.
      for (int i = 0; i < 101 && Write(client, megabyte);) ++i;
    }
    return false;
  });
  Game game;
  const HttpHeader smuggled{"X-Name", "a\r\nX-Admin: 1"};
  // Pairs a request with a part of the error text it should give. The last one and the two with
  // odd headers are refused before anything is sent.
  for (const auto& [request, why] : std::initializer_list<std::pair<HttpRequest, std::string>>{
           {{.Url = server.url + "/half"}, "transfer closed"},
           {{.Url = server.url + "/huge"}, "too large"},
           {{.Url = server.url, .Headers = {smuggled}}, "X-Name"},
           {{.Url = server.url, .Headers = {{"X Name", ""}}}, "header"},
           {{.Url = "http://127.0.0.1:1/"}, "connect"},
           {{.Url = "file:///etc/passwd"}, "address"},
       }) {
    const HttpResponse response = game.Send(request);
    EXPECT_TRUE(response.IsNetworkError()) << request.Url;
    // What had arrived, such as "half", isn't passed on with the failure.
    EXPECT_EQ(response.Body, "");
    EXPECT_NE(response.Error.find(why), std::string::npos) << response.Error;
  }
  EXPECT_EQ(game.Send({.Url = server.url + "/redirect"}).Body, "here");
  const HttpHeader contentType{"Content-Type", "application/octet-stream"};
  EXPECT_EQ(game.Send({.Url = server.url + "/redirect", .Headers = {contentType}}).Body, "here");
  // The token keeps curl from following, so the redirect itself is the response.
  EXPECT_EQ(game.Send({.Url = server.url + "/redirect", .Headers = {contentType, {"X-Token", "secret"}}}).Status, 302);
  // Comes last, since it makes ValidationError refuse the requests that follow, even to a server
  // that can be reached.
  System<PlatformInfo>().HasNetwork = false;
  EXPECT_TRUE(game.Send({.Url = server.url + "/redirect"}).IsNetworkError());
}

TEST(CurlHttp, NeverSendsARequestTwice) {
  TinyServer server([](int client, const std::string& request) {
    return request.contains("/purchases") ? false : Write(client, "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n");
  });
  Game game;
  // Leaves an open connection for the POST. A server that closes a reused connection without a
  // response is the case in which curl would send again.
  EXPECT_TRUE(game.Send({.Url = server.url + "/me"}).HasSucceeded());
  EXPECT_TRUE(game.Send({.Method = "POST", .Url = server.url + "/purchases", .Body = "{}"}).IsNetworkError());
  // One for /me and one for /purchases; a repeated POST would make it 3.
  EXPECT_EQ(server.requests, 2);
}

TEST(CurlHttp, EndsSilentRequestsAtTheirTimeoutAndTheOthersWithTheGame) {
  // Returning true without writing keeps the connection open and silent.
  TinyServer server([](int, const std::string&) { return true; });
  // Declared outside the Game's block, because the endless request's handler still writes to it
  // while the Game is destroyed.
  std::vector<std::string> ended;
  {
    Game game;
    const auto limited = game.http->Send({.Url = server.url, .Timeout = 15});
    const auto endless = game.http->Send({.Url = server.url});
    limited.Then([&](auto& task) { ended.push_back(task.Result().Error); });
    endless.Then([&](auto& task) { ended.emplace_back(task.HasSucceeded() ? "answered" : "cancelled"); });
    game.runtime.Frame(14.9);
    EXPECT_TRUE(ended.empty());
    game.runtime.Frame(0.2);
    // Even 1000 more seconds don't end the request that has no time-out.
    game.runtime.Frame(1000);
    EXPECT_EQ(ended, std::vector<std::string>{"No response within 15 seconds"});
  }
  EXPECT_EQ(ended.back(), "cancelled");
}

TEST(CurlHttp, GivesAResponseThatArrivesSlowlyMoreTimeButNotOneThatStops) {
  // At 10 s the body arrives. 4096 bytes at 1024 bytes a second earn 4 s, which moves the deadline
  // from 15 to 19. 1 MiB would earn 1024 s, but the deadline is capped at 10 + 15 = 25, so 10 s
  // are added.
  for (const auto& [bytes, moreSeconds] : {std::pair(4096UZ, 4), std::pair(1UZ << 20, 10)}) {
    TinyServer server([bytes](int client, const std::string&) {
      return Write(client, "HTTP/1.1 200 OK\r\nContent-Length: 9999999\r\n\r\n" + std::string(bytes, '.'));
    });
    Game game;
    const auto progress = std::make_shared<HttpProgress>();
    const auto download = game.http->Send({.Url = server.url, .Timeout = 15, .Progress = progress});
    game.runtime.Frame(10);
    for (int i = 0; i < 5000 && progress->ReceivedBytes < bytes; ++i) {
      game.http->WaitForActivity(10);
      game.runtime.Frame(0);
    }
    // Leads to 0.1 s before the new deadline, and the next frame to 0.1 s after it.
    game.runtime.Frame(5 + moreSeconds - 0.1);
    EXPECT_TRUE(download.IsRunning()) << bytes;
    game.runtime.Frame(0.2);
    // The task succeeds even when the request fails; the failure is in its result.
    EXPECT_TRUE(download.HasSucceeded() && download.Result().IsNetworkError()) << bytes;
  }
}

TEST(CurlHttp, NeitherAFrameNorTheEndWaitsForASilentNameServer) {
  // Measures real time and not the game's, as the test is about blocking.
  const auto start = std::chrono::steady_clock::now();
  {
    Game game;
    const auto limited = game.http->Send({.Url = "http://silent.test/", .Timeout = 15});
    const auto endless = game.http->Send({.Url = "http://silent.test/"});
    game.runtime.Frame(16);
    EXPECT_TRUE(limited.HasSucceeded() && endless.IsRunning());
  }
  // Taken after the Game's block, so it includes the destruction with a lookup still under way.
  EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::milliseconds(1500));
}

TEST(CurlHttp, ReportsProgressAndAbortsAStalledDownload) {
  TinyServer server([](int client, const std::string&) {
    return Write(client, "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf");
  });
  Game game;
  const auto progress = std::make_shared<HttpProgress>();
  // Has no time-out, so the abort is what ends it.
  const auto download = game.http->Send({.Url = server.url, .Progress = progress});
  for (int i = 0; i < 5000 && progress->ReceivedBytes < 4; ++i) {
    game.http->WaitForActivity(10);
    game.runtime.Frame(0);
  }
  EXPECT_EQ(progress->ReceivedBytes, 4);
  EXPECT_EQ(progress->TotalBytes, 100);
  ASSERT_TRUE(download.IsRunning());

  progress->IsAborted = true;
  game.runtime.Frame(0);
  ASSERT_TRUE(download.HasSucceeded());
  EXPECT_TRUE(download.Result().IsNetworkError());
  EXPECT_EQ(download.Result().Error, AbortedError);
}

TEST(CurlHttp, ReportsNoTotalForABodyOfUnannouncedLength) {
  TinyServer server([](int client, const std::string&) {
    // Two chunks of 2 and 1 bytes and the closing one of 0. No Content-Length is sent, so
    // TotalBytes stays 0.
    return Write(client, "HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n2\r\nab\r\n1\r\nc\r\n0\r\n\r\n");
  });
  Game game;
  const auto progress = std::make_shared<HttpProgress>();
  EXPECT_EQ(game.Send({.Url = server.url, .Progress = progress}).Body, "abc");
  EXPECT_EQ(progress->ReceivedBytes, 3);
  EXPECT_EQ(progress->TotalBytes, 0);
}

TEST(InProcessHttp, AStalledBodyEndsByAbortByTimeoutOrWhenItMovesAgain) {
  Runtime runtime;
  auto& http = runtime.Provide<IHttp, InProcessHttp>(
      [](const HttpRequest&) { return HttpResponse{.Status = 200, .Body = std::string(100, 'x')}; });
  http.BytesPerSecond = 10;
  http.StallsAfter = 40;
  const auto progress = std::make_shared<HttpProgress>();
  const auto aborted = http.Send({.Url = "http://game/file", .Progress = progress});
  const auto limited = http.Send({.Url = "http://game/file", .Timeout = 30});
  const auto patient = http.Send({.Url = "http://game/file"});
  runtime.Frame(0);
  runtime.Frame(2);
  EXPECT_EQ(progress->ReceivedBytes, 20);
  // 22 seconds at 10 bytes a second would be more than the whole body, but it stalls at 40 bytes.
  runtime.Frame(20);
  EXPECT_EQ(progress->ReceivedBytes, 40);
  EXPECT_EQ(progress->TotalBytes, 100);

  progress->IsAborted = true;
  // The clock is now at 32 s, past the 30 of the limited request.
  runtime.Frame(10);
  ASSERT_TRUE(aborted.HasSucceeded() && limited.HasSucceeded() && patient.IsRunning());
  EXPECT_EQ(aborted.Result().Error, AbortedError);
  EXPECT_EQ(limited.Result().Error, "No response within 30 seconds");
  http.StallsAfter.reset();
  runtime.Frame(0);
  EXPECT_EQ(patient.Result().Body.size(), 100);
}

TEST(InProcessHttp, RespondsLaterAndAsLateAsItsHandlerWants) {
  Runtime runtime;
  auto& http = runtime.Provide<IHttp, InProcessHttp>([](const HttpRequest& request) -> DelayedResponse {
    if (request.Url.ends_with("/lost")) return {};
    // The 20 seconds of delay come on top of the latency, so a slow response is due at 20.5 s.
    return {{.Status = request.Url.contains("/slow") ? 200 : 503, .Body = request.Body}, 20};
  });
  http.Latency = 0.5;
  const auto slow = http.Send({.Method = "POST", .Url = "http://game/slow?x=/me", .Body = "b", .Timeout = 30});
  const auto tooSlow = http.Send({.Url = "http://game/slow", .Timeout = 15});
  const auto lost = http.Send({.Url = "http://game/lost"});
  const auto refused = http.Send({.Url = "http://game/slow", .Headers = {{"A", "\n"}}});
  EXPECT_TRUE(refused.IsRunning());
  runtime.Frame(0.4);
  EXPECT_TRUE(refused.Result().IsNetworkError());
  // At 0.4 s the latency of 0.5 isn't over, yet the refused request has already failed.
  EXPECT_TRUE(http.Requests.empty());
  runtime.Frame(0.2);
  EXPECT_TRUE(lost.Result().IsNetworkError());
  // Reaches 15.1 s, past the time-out of tooSlow but before the response to slow.
  runtime.Frame(14.5);
  EXPECT_TRUE(tooSlow.Result().IsNetworkError());
  EXPECT_TRUE(slow.IsRunning());
  runtime.Frame(6);
  EXPECT_EQ(slow.Result().Body, "b");
  EXPECT_EQ(http.Count("POST", "/slow"), 1);
  // Two GET requests went to /slow. The one that timed out counts, the refused one doesn't.
  EXPECT_EQ(http.Count("GET", "/slow"), 1);
}

}  // namespace
}  // namespace Engine
