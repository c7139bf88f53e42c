#include "game/auction/lots/screens/Scenery.h"

#include "engine/assets/Assets.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "game/auction/lots/screens/StorageRoom.h"
#include "game/auction/match/screens/Match.h"
#include "game/core/constants/AssetConstants.h"
#include "game/progression/cities/CityConfig.h"

namespace Gavelon {
namespace {

const CityConfig* CityOfMatch() {
  return Match::GetInstance()->IsOnboarding()
             ? nullptr
             : GameServices::GetService<CityRepository>().FindCityOrEvent(Room().CityId());
}

std::string SkyboxKey() {
  const CityConfig* city = CityOfMatch();
  if (!city) return DefaultAssets::Skybox;
  if (System<Assets>().HasPicture(city->StorageSkybox)) return city->StorageSkybox;
  KvDebug::LogError("[AuctionSkyboxController] Skybox material not found. Addressable=" + city->StorageSkybox);
  return DefaultAssets::Skybox;
}

}  // namespace

std::string StorageKey() {
  const CityConfig* city = CityOfMatch();
  if (!city) return DefaultAssets::Storage;
  if (HasStorageRoom(city->StoragePrefab)) return city->StoragePrefab;
  KvDebug::LogError("[LotController] Storage Prefab not found. Addressable=" + city->StoragePrefab);
  return DefaultAssets::Storage;
}

void AuctionSkyboxController::Enabled() {
  if (skyboxLoaded) return;
  if (!Match::GetInstance())
    return KvDebug::LogError("[AuctionSkyboxController] Could not set custom skybox. AuctionController not found.");
  skybox->Load(SkyboxKey());
  skyboxLoaded = true;
}

}  // namespace Gavelon
