/*
 * Asks the matchmaking API for a seat with a single HTTP request. ReserveAuctionRoom fills in the
 * query, awaits the headers, calls the endpoint and leaves it to GameApiClient to turn the
 * response into JSON or an error.
 */
#include "game/auction/room/MatchMakingClient.h"

#include "framework/core/web/ApiCall.h"
#include "game/core/api/Endpoints.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestHeader.h"

namespace Gavelon {

// The character comes before the city here, but after it in ReserveAuctionRoom's parameters, so
// the arguments of Format must follow these numbers.
constexpr char MATCHMAKING_PATH[] = "/actions/request-room?character={0}&city={1}&power0={2}&power1={3}";

Task<JsonDocument> MatchMakingClient::ReserveAuctionRoom(std::string cityId, std::string characterId,
                                                         std::string abTestGroup, std::string power0,
                                                         std::string power1) {
  // Each value is encoded by itself: a raw "a&b" would start a new query parameter, while "a%26b"
  // stays one value.
  const std::string path = Format(MATCHMAKING_PATH, PercentEncode(characterId), PercentEncode(cityId),
                                  PercentEncode(power0), PercentEncode(power1));
  std::vector<HttpHeader> headers = co_await GetHeaders(std::move(abTestGroup));
  const HttpResponse response =
      co_await CallApi({.Url = GenerateMatchmakingURL(path), .Headers = std::move(headers), .Timeout = 15});
  co_return GameApiClient::ParseResponse(response, GameApiAnalytics::ReserveAuctionRoom);
}

std::string MatchMakingClient::GenerateMatchmakingURL(const std::string& path) {
  return Endpoints::GetMatchMakingEndpoint() + path;
}

Task<std::vector<HttpHeader>> MatchMakingClient::GetHeaders(std::string abTestGroup) {
  std::vector<HttpHeader> headers = co_await GetRequestHeader();
  headers.push_back({"abtestgroup", std::move(abTestGroup)});
  co_return headers;
}

}  // namespace Gavelon
