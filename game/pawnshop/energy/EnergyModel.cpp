#include "game/pawnshop/energy/EnergyModel.h"

#include "framework/core/logging/KvDebug.h"
#include "game/core/currencies/CurrencyModel.h"

namespace Gavelon {

static constexpr GameCall<> EnergyPurchase = {.Method = "POST", .Path = "/energySystem/purchase-energy", .Attempts = 3};

Task<bool> EnergyModel::PurchaseEnergy(std::string energyId) {
  const auto result =
      co_await currencyModel.Buy("EnergyPurchase", EnergyPurchase, JsonObject("id", energyId),
                                 [](const auto& before, const auto& now) { return now.Energy > before.Energy; });
  if (!result) {
    KvDebug::Log(result.error().Describe("EnergyModel"));
    co_return false;
  }
  currencyModel.DispatchBalances();
  co_return true;
}

}  // namespace Gavelon
