/*
 * Keeps claims as one list in the player prefs. Each operation loads the list afresh, and changes
 * are saved as a whole, so no copy in memory can fall behind. The list may hold claims of several
 * users; readers get only those of the signed-in one. A claim enters through Note() and stays
 * until it is passed to Settle().
 */
#include "game/core/api/EarnedClaims.h"

#include <algorithm>

#include "engine/data/Random.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/constants/PlayerPrefsConstants.h"

namespace Gavelon {

namespace {

struct StoredClaims {
  std::vector<EarnedClaim> Claims;
};
BOOST_DESCRIBE_STRUCT(StoredClaims, (), (Claims))

StoredClaims Load() { return KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::EARNED_CLAIMS, StoredClaims()); }
void Save(const StoredClaims& stored) { KvPlayerPrefs::Set(PlayerPrefsConstants::EARNED_CLAIMS, stored); }

}  // namespace

EarnedClaim EarnedClaims::Note(std::string_view path, std::string body, std::string chest, bool costsGems) {
  // The random key tells apart two claims with the same path and body, and Settle() finds the
  // claim by it.
  const EarnedClaim claim{.GameUserId = GameApiClient::SignedInUser(),
                          .Path = std::string(path),
                          .Body = std::move(body),
                          .Key = Random().Guid(),
                          .Chest = std::move(chest),
                          .CostsGems = costsGems,
                          .NotedAt = LogicalTime::Now()};
  StoredClaims stored = Load();
  stored.Claims.push_back(claim);
  Save(stored);
  if (claim.Chest.empty()) KvPlayerPrefs::Flush();  // losing a chest's claim costs only the reveal
  return claim;
}

void EarnedClaims::Settle(const EarnedClaim& claim) {
  StoredClaims stored = Load();
  // Settling a claim that is already gone removes nothing and skips the save.
  if (std::erase_if(stored.Claims, [&](const EarnedClaim& other) { return other.Key == claim.Key; })) Save(stored);
}

std::vector<EarnedClaim> EarnedClaims::OfSignedInPlayer() {
  std::vector<EarnedClaim> claims = Load().Claims;
  // Erasing keeps the order and Note() appends, so the oldest claim stays first.
  std::erase_if(claims, [user = GameApiClient::SignedInUser()](const auto& claim) { return claim.GameUserId != user; });
  return claims;
}

std::optional<EarnedClaim> EarnedClaims::Find(std::string_view path, std::string_view chest) {
  const std::vector<EarnedClaim> claims = OfSignedInPlayer();
  // An empty chest matches only claims without a chest, not those of any chest.
  const auto found = std::ranges::find_if(
      claims, [&](const EarnedClaim& claim) { return claim.Path == path && claim.Chest == chest; });
  return found == claims.end() ? std::nullopt : std::optional(*found);
}

}  // namespace Gavelon
