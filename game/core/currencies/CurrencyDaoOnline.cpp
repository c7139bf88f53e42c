#include "game/core/currencies/CurrencyDaoOnline.h"

#include "engine/core/Console.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"

namespace Gavelon {

CurrencyDaoOnline::CurrencyDaoOnline(GameApiClient& client, SignalDispatcher& signals, CurrencyEvents& modelEvents)
    : events(modelEvents), balances([&client] { return client.GetProfile(); }) {
  signals.AddListener<GetProfileResponseSignal>(
      *this, [this](const GetProfileResponseSignal& response) { Put(response.message, response.sentAt); });
  signals.AddListener<InventoryAndCurrenciesSignal>(*this, [this](const InventoryAndCurrenciesSignal& response) {
    // The source is set only now, so that an unrelated refresh of the balances can't consume it.
    GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().SetLastTransactionSource(response.source);
    Put(response.message, response.sentAt);
  });
  signals.AddListener<InvalidateInventoryAndCurrenciesSignal>(*this, [this] { InvalidateCache(); });
  balances.OnRequestFailure.Listen(*this, [this](const auto& failure) { events.OnRequestFailure(failure); });
}

void CurrencyDaoOnline::Put(const JsonDocument& response, LogicalTime sentAt) {
  if (const JsonNode currencies = response["currencies"])
    return Put(FromJson<SerializedCurrencies>(currencies), sentAt);
  LogError(response ? "Could not parse storage json" : "Could not parse profile json");
  balances.Clear();
}

void CurrencyDaoOnline::Put(SerializedCurrencies currencies, LogicalTime sentAt) {
  const auto before = balances.LastKnown();
  balances.Put(CurrencyAmounts(std::move(currencies)), sentAt);
  // Old balances are dropped. The source then waits for the reload, which brings the change.
  if (const auto& now = balances.LastKnown(); now != before)
    GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualTransaction(
        before ? now->GetDelta(*before) : std::vector<BalanceChange>());
  events.OnUpdateCache();
}

void CurrencyDaoOnline::InvalidateCache() {
  balances.Invalidate();
  events.OnInvalidateCache();
}

}  // namespace Gavelon
