#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "engine/data/Json.h"
#include "engine/net/Http.h"
#include "localservices/Player.h"
#include "localservices/configuration/Content.h"
#include "localservices/identity/Accounts.h"

// How a feature answers its calls: plain functions, and a table that says which call is whose.
//
//   static std::string BuyEnergy(Player& player, const Call& call) {
//     const JsonNode offer = Find(call.Content["energySystem"], call.Body["id"].RequireText());
//     if (!offer) throw Refusal(40400, "There is no such offer");
//     Pay(player, offer);
//     return JsonObject("currencies", player.currencies);
//   }
//   std::vector<Route> EnergyRoutes() { return {{"POST", "/energySystem/purchase-energy", BuyEnergy}}; }
//
// Name the table in Features.h, and keep what belongs to a player in Player.h: it is saved by itself.

namespace LocalServices {

// Ends a call with an error and leaves everything as it was. The first three digits of the code are the status.
struct Refusal : std::runtime_error {
  Refusal(int code, const std::string& title) : std::runtime_error(title), Code(code) {}
  int Code;

  // Codes that the game looks for in the text of an answer.
  static constexpr int RequiredUpdate = 40004;
  static constexpr int Maintenance = 40099;
  static constexpr int NotEnoughCurrency = 42259;
};

struct Call {
  const HttpRequest& Http;
  std::string_view Query;               // what follows the question mark
  std::vector<std::string> Parameters;  // what stands in the path for each {name} of the route, in order
  JsonNode Body;
  DateTime Now;
  const LocalServices::Content& Content;
  LocalServices::Accounts& Accounts;

  std::string_view Header(std::string_view name) const;  // empty when there is none
  // The user whom the ID token in the project's header proves. Refuses the call when it doesn't.
  User RequireUser(std::string_view project) const;
};

// Of a signed-in player with a profile, below /cratewyn/v1. Returns the answer's body.
using GameHandler = std::string (*)(Player& player, const Call& call);
// Of anybody, at its whole path.
using OpenHandler = std::string (*)(const Call& call);

struct Route {
  std::string Method;
  std::string Path;
  std::variant<GameHandler, OpenHandler> Handler;
  bool MakesPlayers = false;  // a user without a profile gets one
};

// The values of the pattern's {names}; none when the path is another.
std::optional<std::vector<std::string>> MatchPath(std::string_view pattern, std::string_view path);

std::string ErrorBody(int code, std::string_view title, std::string_view detail = {});

inline constexpr std::string_view DateHeader = "X-Corvane-ISO-Date";
inline constexpr std::string_view GameTokenHeader = "X-Corvane-Game-User-Id-Token";
inline constexpr std::string_view CrossAppTokenHeader = "X-Corvane-Cross-App-User-Id-Token";

// Longer bodies are refused.
inline constexpr std::size_t MaxBody = 1 << 20;

}  // namespace LocalServices
