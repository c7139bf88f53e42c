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

EarnedClaim Add(EarnedClaim claim) {
  claim.GameUserId = GameApiClient::SignedInUser();
  claim.Key = Random().Guid();
  claim.NotedAt = LogicalTime::Now();
  StoredClaims stored = Load();
  stored.Claims.push_back(claim);
  Save(stored);
  return claim;
}

std::vector<EarnedClaim> LoadWhere(auto&& isWanted) {
  std::vector<EarnedClaim> claims = Load().Claims;
  std::erase_if(claims, [&](const EarnedClaim& claim) {
    return claim.GameUserId != GameApiClient::SignedInUser() || !isWanted(claim);
  });
  return claims;
}

}  // namespace

EarnedClaim EarnedClaims::Note(std::string_view path, std::string body) {
  EarnedClaim claim = Add({.Path = std::string(path), .Body = std::move(body)});
  KvPlayerPrefs::Flush();
  return claim;
}

EarnedClaim EarnedClaims::NoteChest(std::string chest, std::string path, std::string body) {
  return Add({.Path = std::move(path), .Body = std::move(body), .Chest = std::move(chest)});
}

void EarnedClaims::Settle(const EarnedClaim& claim) {
  StoredClaims stored = Load();
  if (std::erase_if(stored.Claims, [&](const EarnedClaim& other) { return other.Key == claim.Key; })) Save(stored);
}

std::vector<EarnedClaim> EarnedClaims::OfSignedInPlayer() {
  return LoadWhere([](const EarnedClaim& claim) { return claim.Chest.empty(); });
}
std::vector<EarnedClaim> EarnedClaims::OfChests() {
  return LoadWhere([](const EarnedClaim& claim) { return !claim.Chest.empty(); });
}

std::optional<EarnedClaim> EarnedClaims::Find(std::string_view path) {
  const std::vector<EarnedClaim> claims = LoadWhere([&](const EarnedClaim& claim) { return claim.Path == path; });
  return claims.empty() ? std::nullopt : std::optional(claims.front());
}

}  // namespace Gavelon
