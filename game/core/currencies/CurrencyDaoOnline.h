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
  void Put(const JsonDocument& answer) override { Put(answer, Moment::Now()); }
  void Put(SerializedCurrencies currencies) override { Put(std::move(currencies), Moment::Now()); }
  void InvalidateCache() override;

 private:
  void Put(const JsonDocument& answer, Moment asked);
  void Put(SerializedCurrencies currencies, Moment asked);

  CurrencyEvents& events;
  Cached<CurrencyAmounts> balances;
};

}  // namespace Gavelon
