#include "game/core/currencies/CurrencyModel.h"

#include "game/core/currencies/CurrencySignals.h"

namespace Gavelon {

CurrencyModel::CurrencyModel(GameApiClient& client, SignalDispatcher& signals)
    : api(client), dispatcher(signals), currencyDaoOnline(client, signals, *this), currencyDaoOffline(signals, *this) {}

Task<std::shared_ptr<const CurrencyAmounts>> CurrencyModel::Require() {
  if (auto balances = co_await Get()) co_return balances;
  throw RequestFailureException(NetworkError("The player's balances are unknown"));
}

Task<std::shared_ptr<const CurrencyAmounts>> CurrencyModel::GetForTopBar() {
  auto balances = co_await Get();
  if (!balances) co_return nullptr;
  std::erase_if(unanswered, [&](const auto& purchase) {
    const auto& [key, hasArrivedIn] = purchase;
    if (!hasArrivedIn(*balances)) return false;
    api.Forget(key);
    return true;
  });
  co_return shown = balances;
}

Task<> CurrencyModel::DispatchBalances() {
  const auto balances = co_await GetForTopBar();
  if (!balances) co_return;
  dispatcher.Dispatch(OnUpdateSoftCurrency{balances->SoftCurrency});
  dispatcher.Dispatch(OnUpdateHardCurrency{balances->HardCurrency});
  dispatcher.Dispatch(OnUpdateEnergyCurrency{balances->Energy});
}

void CurrencyModel::SwitchTo(ICurrencyDao& dao) {
  currencyDao = &dao;
  dispatcher.Dispatch<OnCurrencyModelDaoSignal>();
}

}  // namespace Gavelon
