#pragma once

#include <boost/describe/class.hpp>
#include <map>
#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "engine/data/Json.h"
#include "game/Gavelon.h"

namespace Gavelon {

class GameApiClient;

struct ItemPayload {
  std::string itemId;
  int quantity = 0;
  std::string state;  // the name of an ItemQualityState
};
BOOST_DESCRIBE_STRUCT(ItemPayload, (), (itemId, quantity, state))

// The calls for testers, which the game services accept only in test environments. No screen uses them. They throw as
// GameApiClient::Call() does.
//
//   co_await DebugApiClient::PostAdminRewards(userId, 50, {{"item101", 2}}, 300, 0);
struct DebugApiClient {
  // An error that the services report is returned like a profile.
  static Task<JsonDocument> GetAdminProfiles(std::string getGameUserId);

  // What a match would have brought. `itemIds` are item ids with their quantities.
  static Task<> PostAdminRewards(const std::string& gameUserId, int trophies, const std::map<std::string, int>& itemIds,
                                 int price, int position);

  // Both apply to the signed-in player, whatever the id.
  static Task<> PostAdminCharactersUnlock(const std::string& gameUserId);
  static Task<> PostAdminCharacterTokens(const std::string& gameUserId, const std::vector<std::string>& characterIds,
                                         int tokens);

  // The items of the rewards as a JSON object, each in a random condition.
  static std::string GenerateItemListString(const std::map<std::string, int>& itemIds);
};

}  // namespace Gavelon
