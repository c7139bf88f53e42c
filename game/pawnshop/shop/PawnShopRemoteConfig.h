#pragma once

#include "framework/core/app/KvApp.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The pawn shop's switches in the remote configuration. A value that can't be read is 0 or switches off.
struct PawnShopRemoteConfig {
  bool SlotAdActive = false;  // shelves can be rented by watching an ad
  int SlotAdAmount = 0;       // the most that can be rented
  int SlotAdViewTimes = 0;    // how many one ad rents
  bool DirectSaleEnabled = false;
  bool IsPawnshopV2Active = false;

  static PawnShopRemoteConfig Current() {
    const JsonDocument config(KvApp::RemoteConfig().GetValue("PawnShopRemoteConfig"));
    return {.SlotAdActive = config["SlotAdActive"].Bool(),
            .SlotAdAmount = config["SlotAdAmount"].Int(),
            .SlotAdViewTimes = config["SlotAdViewTimes"].Int(),
            .DirectSaleEnabled = config["DirectSaleEnabled"].Bool(),
            .IsPawnshopV2Active = config["IsPawnshopV2Active"].Bool()};
  }
};

}  // namespace Gavelon
