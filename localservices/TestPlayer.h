#pragma once

#include <string>
#include <utility>

#include "engine/data/Record.h"
#include "localservices/Services.h"

// For tests of the services: a player who is signed in and has a profile.
//
//   TestPlayer player(services);
//   EXPECT_EQ(player.Post("/ads/rewarded", "{}")["currencies"]["softCurrency"].Int(), 2030);
//   EXPECT_EQ(player.Status, 200);

namespace LocalServices {

class TestPlayer {
 public:
  explicit TestPlayer(Services& target) : services(target) {
    const JsonDocument user(services.Handle({.Method = "POST", .Url = "/identity/default/anonymous"}).Body);
    Id = user["userId"].Text();
    Token = user["idToken"].Text();
    refreshToken = user["refreshToken"].Text();
    Post("/profile", JsonObject("alias", "Player" + Id.substr(0, 4), "picture", "default", "avatarFrame", ""));
  }

  // Each returns the body of the response, which is valid until the next request.
  const JsonDocument& Get(const std::string& path) { return Send("GET", Base + path, {}); }
  const JsonDocument& Post(const std::string& path, std::string body) {
    return Send("POST", Base + path, std::move(body));
  }
  const JsonDocument& Put(const std::string& path, std::string body) {
    return Send("PUT", Base + path, std::move(body));
  }

  // Gets a new token, since each is good for an hour only.
  void Renew() {
    const std::string body = JsonObject("refreshToken", refreshToken);
    const JsonDocument user(services.Handle({.Method = "POST", .Url = "/identity/default/renew", .Body = body}).Body);
    Token = user["idToken"].Text();
  }

  // Asks matchmaking for a seat.
  const JsonDocument& RequestRoom(const std::string& query = "character=char1&city=City01") {
    return Send("GET", "/gavelon-alpha-mm-api/v1/actions/request-room?" + query, {});
  }

  std::string Id;
  std::string Token;
  std::string Key;  // of the next requests: the services answer a repeated one with the first response
  int Status = 0;   // of the last response

 private:
  static constexpr char Base[] = "/cratewyn/v1";

  const JsonDocument& Send(std::string method, const std::string& path, std::string body) {
    const DelayedResponse response =
        services.Handle({.Method = std::move(method),
                         .Url = path,
                         .Headers = {{"X-Corvane-Game-User-Id-Token", Token}, {"Idempotency-Key", Key}},
                         .Body = std::move(body)});
    Status = response.Status;
    return lastBody = JsonDocument(response.Body);
  }

  Services& services;
  std::string refreshToken;
  JsonDocument lastBody;
};

}  // namespace LocalServices
