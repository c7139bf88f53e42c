#pragma once

#include <optional>
#include <string>

#include "engine/data/Sqlite.h"
#include "engine/net/Http.h"

namespace LocalServices {

// The responses to the requests that have changed a player, by the keys of the requests. A game that has lost a
// response sends the request again with the same key and gets it from here, so nothing is charged or granted twice.
//
// Stored in the transaction of the request, for a week. Those of payments stay for good: a phone may be off for months.
class StoredResponses {
 public:
  static constexpr std::string_view KeyHeader = "Idempotency-Key";

  explicit StoredResponses(Engine::Sqlite& file);

  bool IgnoresKeys = false;  // see Services::IgnoreKeys

  // Nothing for a new key. Refuses with 422 when the key belongs to another request of the player.
  std::optional<std::string> Find(const std::string& player, std::string_view key, const Engine::HttpRequest& request,
                                  Engine::DateTime now);
  void Store(const std::string& player, std::string_view key, const Engine::HttpRequest& request,
             const std::string& response, Engine::DateTime now, bool forGood);

 private:
  Engine::Sqlite& database;
};

}  // namespace LocalServices
