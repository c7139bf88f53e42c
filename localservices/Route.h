#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/data/Json.h"
#include "engine/data/Record.h"
#include "engine/net/Http.h"
#include "localservices/Refusal.h"
#include "localservices/Transaction.h"

// A feature handles its requests with plain functions, and lists them in a table of routes.
//
//   static std::string BuyEnergy(Player& player, const Call& call) {
//     const JsonNode offer = Find(call.Content["energySystem"], call.Require<std::string>("id"));
//     if (!offer) throw Refusal(40400, "There is no such offer");
//     Pay(player, offer["priceType"].Text(), offer["price"].Int());
//     Credit(player, "energy", offer["amount"].Int(), call);
//     return JsonObject("currencies", player.currencies);
//   }
//   std::vector<Route> EnergyRoutes() {
//     return {{"POST", "/energySystem/purchase-energy", BuyEnergy, {.Body = R"({"id":"energy1"})"}}};
//   }
//
// Add the table to Features.h. Keep a player's state in Player.h, where it is saved automatically.
//
// Only a Refusal blames the client. Any other exception, such as the JsonError of a stored record or of the content,
// is a fault of the services: it is logged, and the response is a 500.

namespace LocalServices {

class Rooms;

// A request, and the transaction in which it is handled.
struct Call : Transaction {
  LocalServices::Rooms& Rooms;
  const HttpRequest& Http;
  std::string_view Query;                                     // the text after the question mark
  std::vector<std::string> Parameters;                        // the value of each {name} in the route's path, in order
  JsonNode Body;                                              // for optional members; read the others with Require
  const std::function<void(const std::string& line)>& Print;  // see Settings; may be empty

  // A member of the body, as a value, a list or a record. Refuses with 400 when it is missing or doesn't fit.
  template <class T>
  T Require(std::string_view member) const {
    return RequireAs<T>(Body[member]);
  }
  template <class T>
  T RequireBody() const {
    return RequireAs<T>(Body);
  }

  std::string_view Header(std::string_view name) const;  // empty when there is none
  std::string QueryValue(std::string_view name) const;   // decoded; empty when there is none
  // The scheme and host under which the client has reached these services.
  std::string Origin() const;
  // The user identified by the ID token in the project's header. Refuses with 401 without a valid token.
  User RequireUser(std::string_view project) const;

 private:
  template <class T>
  static T RequireAs(JsonNode node) try {
    if (!node) node.Refuse("a value");
    return FromJson<T>(node);
  } catch (const JsonError& error) {
    throw Refusal(40000, error.what());
  }
};

// Handlers return the body of the response.
// For a signed-in player with a profile. The route's path lies below /cratewyn/v1.
using GameHandler = std::string (*)(Player& player, const Call& call);
// For anybody. The route's path is the whole path.
using OpenHandler = std::string (*)(const Call& call);
// Like an OpenHandler, for bodies that aren't JSON. It reads call.Http.Body, and returns the whole response:
// {.Status = 200, .Headers = {{"Content-Type", "application/octet-stream"}}, .Body = bytes}.
using RawHandler = HttpResponse (*)(const Call& call);

// Longer bodies are refused, unless the route has a limit of its own.
inline constexpr std::size_t MaxBody = 1 << 20;

// A well-formed request for a route. The test of broken requests starts from it.
struct ExampleRequest {
  std::string Path = {};  // needed only when the route's path has {names} or takes a query
  std::string Body = {};
};

struct Route {
  std::string Method;
  std::string Path;
  std::variant<GameHandler, OpenHandler, RawHandler> Handler;
  ExampleRequest Example = {};
  bool CreatesPlayer = false;  // a user without a profile gets one
  std::size_t BodyLimit = MaxBody;
  bool IsForAdmins = false;       // refused unless Settings::Admin is set
  bool DeliversPayments = false;  // its responses are kept for good: see StoredResponses.h
};

// The routes of all features, with whole paths.
std::vector<Route> AllRoutes();

// The values of the pattern's {names}, or nothing when the path doesn't match.
std::optional<std::vector<std::string>> MatchPath(std::string_view pattern, std::string_view path);

std::string ErrorBody(int code, std::string_view title);

inline constexpr std::string_view DateHeader = "X-Corvane-ISO-Date";
inline constexpr std::string_view GameTokenHeader = "X-Corvane-Game-User-Id-Token";
inline constexpr std::string_view CrossAppTokenHeader = "X-Corvane-Cross-App-User-Id-Token";

}  // namespace LocalServices
