#pragma once

#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/data/Json.h"
#include "engine/net/Http.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The client of the matchmaking API, which reserves seats in rooms.
class MatchMakingClient : public Owner {
 public:
  virtual ~MatchMakingClient() = default;

  // Returns {"reservation": {...}, "host": {"ip", "port"}}. The reservation is a secret: never log it. Makes one
  // attempt, and throws as GameApiClient::Call does.
  Task<JsonDocument> ReserveAuctionRoom(std::string cityId, std::string characterId, std::string abTestGroup,
                                        std::string power0, std::string power1);

  static std::string GenerateMatchmakingURL(const std::string& path);

 protected:
  virtual Task<std::vector<HttpHeader>> GetHeaders(std::string abTestGroup);
};

}  // namespace Gavelon
