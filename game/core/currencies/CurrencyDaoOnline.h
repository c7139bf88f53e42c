#pragma once

#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/Cached.h"
#include "game/core/currencies/ICurrencyDao.h"

namespace Gavelon {

class GameApiClient;

// Caches the server's balances, and reports each transaction's changes to the analytics.
class CurrencyDaoOnline final : public ICurrencyDao, public Owner {
 public:
  CurrencyDaoOnline(GameApiClient& client, SignalDispatcher& signals, CurrencyEvents& modelEvents);

  Task<std::shared_ptr<const CurrencyAmounts>> Get() override { return balances.Get(); }
  Task<std::shared_ptr<const CurrencyAmounts>> GetFresh() override { return balances.GetFresh(); }
  std::shared_ptr<const CurrencyAmounts> FreshOrNull() const override {
    return balances.IsFresh() ? balances.LastKnown() : nullptr;
  }
  void Put(const JsonDocument& response) override { Put(response, LogicalTime::Now()); }
  void Put(SerializedCurrencies currencies) override { Put(std::move(currencies), LogicalTime::Now()); }
  void InvalidateCache() override;

 private:
  void Put(const JsonDocument& response, LogicalTime sentAt);
  void Put(SerializedCurrencies currencies, LogicalTime sentAt);

  CurrencyEvents& events;
  Cached<CurrencyAmounts> balances;
};

}  // namespace Gavelon
