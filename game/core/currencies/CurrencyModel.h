#pragma once

#include "game/core/currencies/CurrencyDaoOffline.h"
#include "game/core/currencies/CurrencyDaoOnline.h"

namespace Gavelon {

// The one place to read the player's balances.
//
//   if (const auto balances = co_await currencyModel.Get()) Show(balances->SoftCurrency);
//   currencyModel.OnUpdateCache.Listen(*this, [this] { Refresh(); });
//   currencyModel.OnInvalidateCache.Listen(*this, [this] { Refresh(); });  // e.g. a transaction's response was lost
//
// GameApiClient::Transact() updates the balances automatically. Code that changes them on the server in another way
// must call InvalidateCache(), or Put() with the response.
class CurrencyModel : public CurrencyEvents, public Owner {
 public:
  CurrencyModel(GameApiClient& client, SignalDispatcher& signals);

  // If the request fails, the last known balances; null when there are none.
  Task<std::shared_ptr<const CurrencyAmounts>> Get() { return currencyDao->Get(); }
  // The same, but throws a RequestFailureException instead of returning null.
  Task<std::shared_ptr<const CurrencyAmounts>> Require();
  // Throws whenever the request fails. Use it where the last known balances would give a wrong result.
  Task<std::shared_ptr<const CurrencyAmounts>> GetFresh() { return currencyDao->GetFresh(); }

  void Put(const JsonDocument& response) { currencyDao->Put(response); }
  void Put(SerializedCurrencies currencies) { currencyDao->Put(std::move(currencies)); }
  void InvalidateCache() { currencyDao->InvalidateCache(); }

  // Sends the current coins, gems and energy to the top bar, which counts to them. Call it when the player should see
  // a change: after a purchase, or when a reward has been revealed. Sends nothing if the balances are unknown.
  Task<> DispatchBalances();

  // The tutorial switches to balances that its script sets.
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
