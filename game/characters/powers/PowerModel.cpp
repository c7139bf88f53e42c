#include "game/characters/powers/PowerModel.h"

#include "framework/core/logging/KvDebug.h"
#include "game/core/currencies/CurrencyModel.h"

namespace Gavelon {

static constexpr GameCall<> PowerPurchase = {.Method = "POST", .Path = "/powers/purchase-power", .Attempts = 3};

int PowerModel::GetPowerPrice(std::string_view powerId) const {
  const PowerConfig* power = powers.GetConfig(powerId);
  return power ? power->price : 0;
}

int PowerModel::GetPowerPurchaseAmount(std::string_view powerId) const {
  const PowerConfig* power = powers.GetConfig(powerId);
  return power ? power->amount : 0;
}

Task<int> PowerModel::GetUserPowerAmount(std::string powerId) {
  const auto balances = co_await currencyModel.Require();
  const PowerConfig* power = powers.GetConfig(powerId);
  if (power && power->currency == CurrencyAmounts::CalculatorPowerString) co_return balances->CalculatorPower;
  if (power && power->currency == CurrencyAmounts::StopPowerString) co_return balances->StopPower;
  co_return 0;
}

Task<PowerPurchaseError> PowerModel::PurchasePower(std::string powerId) {
  using enum PowerPurchaseError;
  const auto result = co_await currencyModel.Buy(
      "PowerPurchase", PowerPurchase, JsonObject("id", powerId), [](const auto& before, const auto& now) {
        return now.CalculatorPower > before.CalculatorPower || now.StopPower > before.StopPower;
      });
  if (result) co_return NoError;
  KvDebug::Log(result.error().Describe("PowerModel"));
  co_return result.error().HasErrorCode(ServerError::NotEnoughCurrency) ? NotEnoughCurrency : Unknown;
}

}  // namespace Gavelon
