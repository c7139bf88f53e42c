#pragma once

#include <boost/describe/class.hpp>

#include "framework/core/app/KvApp.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The pawn shop's switches in the remote configuration.
struct PawnShopRemoteConfig {
  bool SlotAdActive = false;  // shelves can be rented by watching an ad
  int SlotAdAmount = 0;       // the most that can be rented
  int SlotAdViewTimes = 0;    // how many one ad rents
  bool DirectSaleEnabled = false;
  bool IsPawnshopV2Active = false;

  static PawnShopRemoteConfig Current() {
    return KvApp::RemoteConfig()
        .GetValue<PawnShopRemoteConfig>("PawnShopRemoteConfig")
        .value_or(PawnShopRemoteConfig());
  }
};
BOOST_DESCRIBE_STRUCT(PawnShopRemoteConfig, (),
                      (SlotAdActive, SlotAdAmount, SlotAdViewTimes, DirectSaleEnabled, IsPawnshopV2Active))

}  // namespace Gavelon
