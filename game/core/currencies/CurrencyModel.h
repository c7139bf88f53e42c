#pragma once

#include "game/core/currencies/CurrencyDaoOffline.h"
#include "game/core/currencies/CurrencyDaoOnline.h"

namespace Gavelon {

// What the player has: the one place to read it.
//
//   if (const auto balances = co_await currencyModel.Get()) Show(balances->SoftCurrency);
//   currencyModel.OnUpdateCache.Listen(*this, [this] { Refresh(); });
//
// The answers of purchases, sales and claims arrive by themselves. Who changes balances on the server in another way
// calls InvalidateCache(), or Put() with the answer.
class CurrencyModel : public CurrencyEvents {
 public:
  CurrencyModel(GameApiClient& client, SignalDispatcher& signals);

  // Without a connection, what was known last; nothing when that is nothing.
  Task<std::shared_ptr<const CurrencyAmounts>> Get() { return currencyDao->Get(); }
  void Put(const JsonDocument& answer) { currencyDao->Put(answer); }
  void Put(SerializedCurrencies currencies) { currencyDao->Put(std::move(currencies)); }
  void InvalidateCache() { currencyDao->InvalidateCache(); }

  // While the tutorial plays, balances are what its script says.
  void SwitchToOfflineDao() { SwitchTo(currencyDaoOffline); }
  void SwitchToOnlineDao() { SwitchTo(currencyDaoOnline); }

 private:
  void SwitchTo(ICurrencyDao& dao);

  SignalDispatcher& dispatcher;
  CurrencyDaoOnline currencyDaoOnline;
  CurrencyDaoOffline currencyDaoOffline;
  ICurrencyDao* currencyDao = &currencyDaoOnline;
};

}  // namespace Gavelon
