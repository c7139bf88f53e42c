#include "game/auction/lots/screens/Scenery.h"

#include "engine/assets/Assets.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "game/auction/lots/screens/StorageRoom.h"
#include "game/auction/phases/screens/AuctionController.h"
#include "game/core/constants/AssetConstants.h"
#include "game/progression/cities/CityConfig.h"

namespace Gavelon {
namespace {

const CityConfig* CityOf(const AuctionController& match) {
  return match.IsOnboarding() ? nullptr
                              : GameServices::GetService<CityRepository>().FindCityOrEvent(match.Room().CityId());
}

std::string SkyboxKey(const AuctionController& match) {
  const CityConfig* city = CityOf(match);
  if (!city) return DefaultAssets::Skybox;
  if (System<Assets>().HasPicture(city->StorageSkybox)) return city->StorageSkybox;
  KvDebug::LogError("[AuctionSkyboxController] Skybox material not found. Addressable=" + city->StorageSkybox);
  return DefaultAssets::Skybox;
}

}  // namespace

std::string StorageKey(const AuctionController& match) {
  const CityConfig* city = CityOf(match);
  if (!city) return DefaultAssets::Storage;
  if (HasStorageRoom(city->StoragePrefab)) return city->StoragePrefab;
  KvDebug::LogError("[LotController] Storage Prefab not found. Addressable=" + city->StoragePrefab);
  return DefaultAssets::Storage;
}

void AuctionSkyboxController::Enabled() {
  if (skyboxLoaded) return;
  const Ref<AuctionController> match = AuctionController::GetInstance();
  if (!match)
    return KvDebug::LogError("[AuctionSkyboxController] Could not set custom skybox. AuctionController not found.");
  skybox->Load(SkyboxKey(*match));
  skyboxLoaded = true;
}

}  // namespace Gavelon
