#pragma once

#include "engine/core/Owner.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/currencies/ICurrencyDao.h"

namespace Gavelon {

// What a player has in the tutorial, whose script sets it. Nothing of it reaches the server.
class CurrencyDaoOffline final : public ICurrencyDao, public Owner {
 public:
  CurrencyDaoOffline(SignalDispatcher& signals, CurrencyEvents& raised);

  Task<std::shared_ptr<const CurrencyAmounts>> Get() override;
  void Put(const JsonDocument& answer) override;
  void Put(SerializedCurrencies currencies) override;
  void InvalidateCache() override { events.OnInvalidateCache(); }

 private:
  CurrencyEvents& events;
  CurrencyAmounts balances;
};

}  // namespace Gavelon
