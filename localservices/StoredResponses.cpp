/*
 * Keeps responses in a SQLite table by player and key, each beside a fingerprint of the request it
 * answered. Find drops expired rows, then returns the stored response or refuses when the
 * fingerprints differ. Store is for a key that Find has just reported as new: the primary key
 * makes a second insert of the same pair fail.
 */
#include "localservices/StoredResponses.h"

#include "engine/data/Encoding.h"
#include "localservices/Refusal.h"

namespace LocalServices {

using namespace Engine;

namespace {

struct StoredResponse {
  std::string request;
  std::string response;
};
BOOST_DESCRIBE_STRUCT(StoredResponse, (), (request, response))

// The address may name another host after a restart.
std::string FingerprintOf(const HttpRequest& request) {
  const std::size_t host = request.Url.find("://");
  const std::size_t path = request.Url.find('/', host == std::string::npos ? 0 : host + 3);
  return GuidOf(request.Method + " " + request.Url.substr(std::min(path, request.Url.size())) + "\n" + request.Body);
}

}  // namespace

StoredResponses::StoredResponses(Sqlite& file) : database(file) {
  database.Run(
      "create table if not exists Response (player text, key text, request text, response text, expires datetime, "
      "primary key (player, key))");
  database.Run("create index if not exists ResponseExpires on Response (expires)");
}

std::optional<std::string> StoredResponses::Find(const std::string& player, std::string_view key,
                                                 const HttpRequest& request, DateTime now) {
  // In SQL a comparison with null is never true, so rows stored for good survive this.
  database.Run("delete from Response where expires < ?", now);
  const auto stored =
      database.ReadFirst<StoredResponse>("select * from Response where player = ? and key = ?", player, key);
  if (!stored) return std::nullopt;
  if (stored->request != FingerprintOf(request)) throw Refusal(42200, "This key belongs to another request");
  return stored->response;
}

void StoredResponses::Store(const std::string& player, std::string_view key, const HttpRequest& request,
                            const std::string& response, DateTime now, bool forGood) {
  const std::optional<DateTime> expires = forGood ? std::nullopt : std::optional(now + TimeSpan::FromDays(7));
  database.Run("insert into Response values (?, ?, ?, ?, ?)", player, key, FingerprintOf(request), response, expires);
}

}  // namespace LocalServices
