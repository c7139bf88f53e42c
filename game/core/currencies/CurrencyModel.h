#pragma once

#include <expected>
#include <functional>
#include <string>

#include "game/core/api/GameApiClient.h"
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

  // Sends no request. Null while the balances are stale.
  std::shared_ptr<const CurrencyAmounts> FreshOrNull() const { return currencyDao->FreshOrNull(); }

  void Put(const JsonDocument& response) { currencyDao->Put(response); }
  void Put(SerializedCurrencies currencies) { currencyDao->Put(std::move(currencies)); }
  void InvalidateCache() { currencyDao->InvalidateCache(); }

  // GameApiClient::Transact() for what the player pays for with coins or gems. If no attempt gets a clear answer, the
  // balances are read afresh, and `hasArrived` compares them with those from before: once the goods are there, the
  // purchase has succeeded, without a response.
  using GoodsCheck = std::function<bool(const CurrencyAmounts& before, const CurrencyAmounts& now)>;
  template <class Response>
  Task<std::expected<std::optional<Response>, RequestFailureException>> Buy(std::string source, GameCall<Response> call,
                                                                            std::string body, GoodsCheck hasArrived) {
    const auto before = FreshOrNull();
    const std::string user = GameApiClient::SignedInUser();
    auto result = co_await api.Transact(std::move(source), call, std::move(body));
    if (result) co_return std::move(*result);
    if (before && result.error().MayBeProcessed()) {
      const auto now = co_await Get();
      if (now && user == GameApiClient::SignedInUser() && hasArrived(*before, *now)) {
        api.Forget(result.error());
        co_return std::nullopt;
      }
    }
    co_return std::unexpected(result.error());
  }

  // Sends the current coins, gems and energy to the top bar, which counts to them. Call it when the player should see
  // a change: after a purchase, or when a reward has been revealed. Sends nothing if the balances are unknown.
  Task<> DispatchBalances();

  // The tutorial switches to balances that its script sets.
  void SwitchToOfflineDao() { SwitchTo(currencyDaoOffline); }
  void SwitchToOnlineDao() { SwitchTo(currencyDaoOnline); }

 private:
  void SwitchTo(ICurrencyDao& dao);

  GameApiClient& api;
  SignalDispatcher& dispatcher;
  CurrencyDaoOnline currencyDaoOnline;
  CurrencyDaoOffline currencyDaoOffline;
  ICurrencyDao* currencyDao = &currencyDaoOnline;
};

}  // namespace Gavelon
