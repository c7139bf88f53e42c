#include "game/pawnshop/shop/screens/PawnShopController.h"

#include "framework/core/signals/GameServices.h"
#include "game/ads/IAdsService.h"
#include "game/core/constants/AdLocationConstants.h"
#include "game/pawnshop/shop/PawnShopModel.h"

namespace Gavelon {

static IAdsService& Ads() { return GameServices::GetService<IAdsService>(); }

void PawnShopController::Created() {
  GameServices::RegisterService<IPawnShopController>(*this);
  if (!Ads().CanShowVideoAd()) Ads().RequestRewardedVideoAd();  // the last load may have failed
}

IInventoryModel& PawnShopController::InventoryModel() { return GameServices::GetService<IInventoryModel>(); }
IPawnShopModel& PawnShopController::Model() { return GameServices::GetService<IPawnShopModel>(); }

bool PawnShopController::CanShowQueueHurryAd() const { return Ads().CanShowVideoAd(); }

Task<bool> PawnShopController::ShowQueueHurryAd() {
  return Ads().ShowRewardedVideo(AdLocationConstants::HurryQueueAdLocation);
}

Task<bool> PawnShopController::ShowHurryAd() { return Ads().ShowRewardedVideo(AdLocationConstants::HurryAdLocation); }

Task<bool> PawnShopController::CanShowTemporarySlotAd() {
  if (!Ads().CanShowVideoAd()) co_return false;
  co_return co_await Model().GetSlotsRentedByAd() > 0;
}

// A task of the model, so that the shelves are rented even if the player leaves the shop meanwhile.
Task<bool> PawnShopController::ShowRentSlotsAd() { return GameServices::GetService<PawnShopModel>().ShowRentSlotsAd(); }

}  // namespace Gavelon
