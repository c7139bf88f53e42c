#pragma once

#include "engine/core/Owner.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/currencies/ICurrencyDao.h"

namespace Gavelon {

// The balances during the tutorial, set by its script. They never reach the server.
class CurrencyDaoOffline final : public ICurrencyDao, public Owner {
 public:
  CurrencyDaoOffline(SignalDispatcher& signals, CurrencyEvents& modelEvents);

  Task<std::shared_ptr<const CurrencyAmounts>> Get() override;
  Task<std::shared_ptr<const CurrencyAmounts>> GetFresh() override { return Get(); }
  std::shared_ptr<const CurrencyAmounts> FreshOrNull() const override { return nullptr; }
  void Put(const JsonDocument& response) override;
  void Put(SerializedCurrencies currencies) override;
  void InvalidateCache() override { events.OnInvalidateCache(); }

 private:
  CurrencyEvents& events;
  CurrencyAmounts balances;
};

}  // namespace Gavelon
