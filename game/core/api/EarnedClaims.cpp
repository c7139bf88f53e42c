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

EarnedClaim EarnedClaims::Note(std::string_view path, std::string body) {
  StoredClaims stored = Load();
  stored.Claims.push_back({GameApiClient::SignedInUser(), std::string(path), std::move(body), Random().Guid()});
  Save(stored);
  KvPlayerPrefs::Flush();
  return stored.Claims.back();
}

void EarnedClaims::Settle(const EarnedClaim& claim) {
  StoredClaims stored = Load();
  if (std::erase_if(stored.Claims, [&](const EarnedClaim& other) { return other.Key == claim.Key; })) Save(stored);
}

std::vector<EarnedClaim> EarnedClaims::OfSignedInPlayer() {
  std::vector<EarnedClaim> claims = Load().Claims;
  std::erase_if(claims, [](const EarnedClaim& claim) { return claim.GameUserId != GameApiClient::SignedInUser(); });
  return claims;
}

std::optional<EarnedClaim> EarnedClaims::Find(std::string_view path) {
  for (EarnedClaim& claim : OfSignedInPlayer())
    if (claim.Path == path) return std::move(claim);
  return std::nullopt;
}

}  // namespace Gavelon
