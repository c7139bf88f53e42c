#pragma once

#include <boost/describe/class.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "game/Gavelon.h"
#include "game/core/api/LogicalTime.h"

namespace Gavelon {

// A request for something that the player has earned already, such as by watching a video.
struct EarnedClaim {
  std::string GameUserId;
  std::string Path;
  std::string Body;
  std::string Key;           // see RequestBody
  std::string Chest;         // the chest that the request opens, or empty
  bool CostsGems = true;     // an older version didn't store this: then it may
  LogicalTime NotedAt = {};  // not stored: a claim of an earlier tap or run is older than everything
};
BOOST_DESCRIBE_STRUCT(EarnedClaim, (), (GameUserId, Path, Body, Key, Chest, CostsGems))

// Keeps the signed-in player's claims on the device until the server has answered them, so that a kill or a maintenance
// loses none. GameApiClient::Claim() does all of this. The claim of a chest stays until the player has seen the
// contents, which only the response has: see GachaController.
class EarnedClaims {
 public:
  static EarnedClaim Note(std::string_view path, std::string body, std::string chest = {}, bool costsGems = false);
  static void Settle(const EarnedClaim& claim);

  static std::vector<EarnedClaim> OfSignedInPlayer();                                          // the oldest first
  static std::optional<EarnedClaim> Find(std::string_view path, std::string_view chest = {});  // the oldest one
};

}  // namespace Gavelon
