#include "game/core/currencies/CurrencyModel.h"

#include "game/core/currencies/CurrencySignals.h"

namespace Gavelon {

CurrencyModel::CurrencyModel(GameApiClient& client, SignalDispatcher& signals)
    : api(client), dispatcher(signals), currencyDaoOnline(client, signals, *this), currencyDaoOffline(signals, *this) {}

Task<std::shared_ptr<const CurrencyAmounts>> CurrencyModel::Require() {
  if (auto balances = co_await Get()) co_return balances;
  throw RequestFailureException(NetworkError("The player's balances are unknown"));
}

Task<> CurrencyModel::DispatchBalances() {
  const auto balances = co_await Get();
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
