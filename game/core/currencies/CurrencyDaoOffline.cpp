#include "game/core/currencies/CurrencyDaoOffline.h"

#include <stdexcept>

#include "game/core/currencies/CurrencySignals.h"

namespace Gavelon {

CurrencyDaoOffline::CurrencyDaoOffline(SignalDispatcher& signals, CurrencyEvents& modelEvents) : events(modelEvents) {
  balances.Cities = {"City01"};
  signals.AddListener<OnCurrencyOfflineSetValuesSignal>(*this, [this](const OnCurrencyOfflineSetValuesSignal& signal) {
    for (const auto& [id, quantity] : signal.currencyValues)
      if (int* balance = balances.Find(id)) *balance = quantity;
  });
  signals.AddListener<OnCurrencyOfflineChangeValueSignal>(*this,
                                                          [this](const OnCurrencyOfflineChangeValueSignal& signal) {
                                                            if (int* balance = balances.Find(signal.difference.id))
                                                              *balance += signal.difference.quantity;
                                                          });
}

Task<std::shared_ptr<const CurrencyAmounts>> CurrencyDaoOffline::Get() {
  co_return std::make_shared<const CurrencyAmounts>(balances);
}

void CurrencyDaoOffline::Put(const JsonDocument&) { Put(SerializedCurrencies()); }
void CurrencyDaoOffline::Put(SerializedCurrencies) {
  throw std::logic_error("The tutorial takes no balances of the server");
}

}  // namespace Gavelon
