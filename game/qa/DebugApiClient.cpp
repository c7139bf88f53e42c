/*
 * Builds the JSON bodies of the admin calls and sends them through the shared GameApiClient. The
 * rewards go out as an object under the player's id, with the items nested inside it. Only the
 * request for profiles turns a reported failure into a result; the other calls leave it to the
 * caller.
 */
#include "game/qa/DebugApiClient.h"

#include <utility>

#include "engine/data/Random.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/items/ItemQualityState.h"

namespace Gavelon {

namespace {

// The ids take the place of {0} and are escaped on the way, so a "&" in an id doesn't start
// another parameter.
constexpr GameCall<> AdminProfiles = {.Path = "/gavelon-alpha-api/v1/admin/profiles?ids={0}"};
constexpr GameCall<void> AdminRewards = {.Method = "POST", .Path = "/admin/rewards"};
constexpr GameCall<void> AdminCharactersUnlock = {.Method = "POST", .Path = "/admin/character/unlock"};
constexpr GameCall<void> AdminCharacterTokens = {.Method = "POST", .Path = "/admin/character/tokens"};

GameApiClient& Api() { return GameServices::GetService<GameApiClient>(); }

// Catches only failed requests and parses their message as JSON. Other exceptions still reach the
// caller.
Task<JsonDocument> ResponseOrError(Task<JsonDocument> request) {
  try {
    co_return co_await request;
  } catch (const RequestFailureException& failure) {
    co_return JsonDocument(failure.RequestMessage);
  }
}

}  // namespace

Task<JsonDocument> DebugApiClient::GetAdminProfiles(std::string getGameUserId) {
  return ResponseOrError(Api().Call(AdminProfiles, {}, getGameUserId));
}

Task<> DebugApiClient::PostAdminRewards(const std::string& gameUserId, int trophies,
                                        const std::map<std::string, int>& itemIds, int price, int position) {
  // Parsed again, so that the items go into the rewards as an object and not as a quoted string.
  const JsonDocument items(GenerateItemListString(itemIds));
  const JsonDocument rewards(
      itemIds.empty() ? JsonObject("trophies", trophies, "price", price, "position", position)
                      : JsonObject("trophies", trophies, "price", price, "items", items.Root(), "position", position));
  return Api().Call(AdminRewards, JsonObject(gameUserId, rewards.Root()));
}

Task<> DebugApiClient::PostAdminCharactersUnlock(const std::string&) { return Api().Call(AdminCharactersUnlock, "{}"); }

Task<> DebugApiClient::PostAdminCharacterTokens(const std::string&, const std::vector<std::string>& characterIds,
                                                int tokens) {
  // A list of pairs instead of a map, which would sort the ids: "char2", "char1" with 7 tokens
  // gives {"char2":7,"char1":7}.
  std::vector<std::pair<std::string, int>> tokensOf;
  for (const std::string& id : characterIds) tokensOf.emplace_back(id, tokens);
  return Api().Call(AdminCharacterTokens, ToJson(tokensOf));
}

std::string DebugApiClient::GenerateItemListString(const std::map<std::string, int>& itemIds) {
  constexpr ItemQualityState states[] = {ItemQualityState::OLD, ItemQualityState::WORN, ItemQualityState::NEW};
  Random random;
  std::vector<std::pair<std::string, ItemPayload>> items;
  for (const auto& [id, quantity] : itemIds) {
    // Drawn once for each id, so all pieces of an item share a condition. Two of "item101" may
    // become "item101-WORN" with the quantity 2.
    const std::string state(EnumName(random.Pick(states)));
    items.emplace_back(id + "-" + state, ItemPayload{id, quantity, state});
  }
  return ToJson(items);
}

}  // namespace Gavelon
