/*
 * Fetches the player's collected items and builds the catalog from them. FetchCatalog empties the
 * old catalog before anything else, so each early return leaves it empty. The user is read once at
 * the start and checked again after waiting, because another player may have signed in by then.
 */
#include "game/pawnshop/catalog/CatalogModel.h"

#include "engine/data/Enum.h"
#include "framework/core/async/BackOff.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/api/GameApiClient.h"
#include "game/progression/cities/CityProgressionModel.h"
#include "game/progression/events/EventModel.h"

namespace Gavelon {

static constexpr GameCall<> GetCatalogedItems = {.Path = "/catalog/{0}"};
static constexpr int MaxAttempts = 5;

// An unknown state costs the item its condition, but it still counts as collected.
static ItemQualityState ReadState(const std::string& state) {
  if (const auto known = EnumValue<ItemQualityState>(state)) return *known;
  KvDebug::LogError("Failed to Parse Catalog Item State: " + state);
  return ItemQualityState::WORN;
}

// If an item is listed twice, the later entry wins: NEW and then OLD gives OLD.
static CollectedItems ReadCollected(JsonNode list) {
  CollectedItems collected;
  for (const JsonNode item : list.Items())
    collected.insert_or_assign(item["itemId"].Text(), ReadState(item["state"].Text()));
  return collected;
}

Task<> CatalogModel::FetchCatalog() {
  categories.clear();
  const std::string user = GameApiClient::SignedInUser();
  if (user.empty()) co_return;  // logged out meanwhile: the loading sequence starts over
  const auto collected = co_await GetCatalogItems(user);
  if (!collected) co_return;
  const std::vector<CityProgression> ordered = co_await cities.GetCities();
  // Has to stand between the last wait and the assignment, or one player's items could end up in
  // another's catalog.
  GameApiClient::RequireSameUser(user);
  categories = BuildCatalog(GameServices::GetService<CategoryConfigRepository>(),
                            GameServices::GetService<ItemRepository>(), *collected, ordered, events.GetActiveEvents());
}

// The user is passed by value, so the coroutine has its own copy across the waits. A failed
// request and an answer that is no array both count as an attempt.
Task<std::optional<CollectedItems>> CatalogModel::GetCatalogItems(std::string user) {
  int attempts = 0;
  for (BackOff pause(0.4);; co_await pause.Next()) {
    try {
      const JsonDocument response = co_await api.Call(GetCatalogedItems, {}, user);
      if (response.Root().IsArray()) co_return ReadCollected(response.Root());
      KvDebug::LogError("Could not parse profile json");
    } catch (const RequestFailureException& failure) {
      GameApiClient::RequireSameUser(user);
      KvDebug::LogError(failure.Describe("CatalogModel"));
    }
    // Checked before the loop's pause, so five attempts have four pauses between them and none
    // after the last.
    if (++attempts == MaxAttempts) co_return std::nullopt;
  }
}

}  // namespace Gavelon
