#pragma once

#include <expected>
#include <functional>
#include <map>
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
  // purchase has succeeded, without a response. Otherwise another tap repeats it, until the top bar shows balances with
  // the goods.
  using GoodsCheck = std::function<bool(const CurrencyAmounts& before, const CurrencyAmounts& now)>;
  template <class Response>
  Task<std::expected<std::optional<Response>, RequestFailureException>> Buy(std::string source, GameCall<Response> call,
                                                                            std::string body, GoodsCheck hasArrived) {
    if (!api.CanRepeat()) {
      call.Attempts = 1;
      co_await Get();  // only the balances can tell whether it has worked
    }
    const auto before = FreshOrNull(), seen = shown;
    const std::string user = GameApiClient::SignedInUser();
    auto result = co_await api.Transact(std::move(source), call, std::move(body));
    if (result) co_return std::move(*result);
    if (!result.error().MayBeProcessed()) co_return std::unexpected(result.error());
    const std::string& key = result.error().UnansweredKey;
    if (seen) unanswered.try_emplace(key, [=](const auto& now) { return hasArrived(*seen, now); });
    const auto now = before ? co_await Get() : nullptr;
    if (!now || user != GameApiClient::SignedInUser() || !hasArrived(*before, *now))
      co_return std::unexpected(result.error());
    api.Forget(key);
    co_return std::nullopt;
  }

  // Get() for the top bar. Once it shows the goods of a purchase without an answer, another tap is a new purchase.
  Task<std::shared_ptr<const CurrencyAmounts>> GetForTopBar();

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
  std::shared_ptr<const CurrencyAmounts> shown;  // in the top bar
  // Purchases without an answer, by their keys: whether these balances have the goods.
  std::map<std::string, std::function<bool(const CurrencyAmounts& now)>> unanswered;
};

}  // namespace Gavelon
