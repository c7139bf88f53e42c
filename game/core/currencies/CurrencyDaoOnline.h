#pragma once

#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/api/Cached.h"
#include "game/core/currencies/ICurrencyDao.h"

namespace Gavelon {

class GameApiClient;

// The player's balances as the server has told them last. Reports what a transaction has changed.
class CurrencyDaoOnline final : public ICurrencyDao, public Owner {
 public:
  CurrencyDaoOnline(GameApiClient& client, SignalDispatcher& signals, CurrencyEvents& raised);

  Task<std::shared_ptr<const CurrencyAmounts>> Get() override { return balances.Get(); }
  void Put(const JsonDocument& answer) override { Put(answer, LogicalTime::Now()); }
  void Put(SerializedCurrencies currencies) override { Put(std::move(currencies), LogicalTime::Now()); }
  void InvalidateCache() override;

 private:
  void Put(const JsonDocument& answer, LogicalTime sentAt);
  void Put(SerializedCurrencies currencies, LogicalTime sentAt);

  CurrencyEvents& events;
  Cached<CurrencyAmounts> balances;
};

}  // namespace Gavelon
