#include "game/core/currencies/CurrencyModel.h"

#include "game/core/currencies/CurrencySignals.h"

namespace Gavelon {

CurrencyModel::CurrencyModel(GameApiClient& client, SignalDispatcher& signals)
    : dispatcher(signals), currencyDaoOnline(client, signals, *this), currencyDaoOffline(signals, *this) {}

void CurrencyModel::SwitchTo(ICurrencyDao& dao) {
  currencyDao = &dao;
  dispatcher.Dispatch<OnCurrencyModelDaoSignal>();
}

}  // namespace Gavelon
