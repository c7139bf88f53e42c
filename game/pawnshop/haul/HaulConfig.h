#pragma once

#include <string>

#include "framework/core/app/KvApp.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "game/core/config/EntityRepository.h"

namespace Gavelon {

// The truck that brings home what was won, and sells what it can't carry.
struct HaulConfig {
  double AutoSellModifier = 1;  // of the price of what is sold at once
  double AutoSellModifierWithAds = 1;
  int SlotsAmount = 0;
  int UpgradeSlots = 0;
  std::string UpgradePriceType;
  int UpgradePrice = 0;
  int UpgradePriceMax = 0;
  bool HaulEnabled = false;

  void Init(JsonNode node) {
    AutoSellModifier = node["autoSellModifier"].Number(1);
    AutoSellModifierWithAds = node["autoSellModifierWithAds"].Number(1);
    SlotsAmount = node["slotsAmount"].Int();
    UpgradeSlots = node["upgradeSlots"].Int();
    UpgradePriceType = node["upgradePriceType"].Text();
    UpgradePrice = node["upgradePrice"].Int();
    UpgradePriceMax = node["upgradePriceMax"].Int();
    HaulEnabled = node["haulEnabled"].Bool();
  }
};

class HaulRepository : public SingleConfigRepository<HaulConfig> {};

// The haul's switches in the remote configuration. A value that can't be read switches off.
struct HaulRemoteConfig {
  bool ExtraProfitAdEnable = false;  // an ad raises the price of what is sold
  bool SellSlotsEnabled = false;

  static HaulRemoteConfig Current() {
    const JsonDocument config(KvApp::RemoteConfig().GetValue("HaulRemoteConfig"));
    return {config["ExtraProfitAdEnable"].Bool(), config["SellSlotsEnabled"].Bool()};
  }
};

}  // namespace Gavelon
