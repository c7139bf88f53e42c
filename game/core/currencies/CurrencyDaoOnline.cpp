#include "game/core/currencies/CurrencyDaoOnline.h"

#include "engine/core/Console.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/api/RequestSignals.h"

namespace Gavelon {

CurrencyDaoOnline::CurrencyDaoOnline(GameApiClient& client, SignalDispatcher& signals, CurrencyEvents& raised)
    : events(raised), balances([&client] { return client.GetProfile(); }) {
  const auto take = [this](const auto& signal) { Put(signal.message, signal.asked); };
  signals.AddListener<GetProfileResponseSignal>(*this, take);
  signals.AddListener<InventoryAndCurrenciesSignal>(*this, take);
  balances.OnRequestFailure.Listen(*this, [this](const auto& failure) { events.OnRequestFailure(failure); });
}

void CurrencyDaoOnline::Put(const JsonDocument& answer, Moment asked) {
  if (const JsonNode currencies = answer["currencies"]) return Put(FromJson<SerializedCurrencies>(currencies), asked);
  LogError(answer ? "Could not parse storage json" : "Could not parse profile json");
  balances.Forget();
}

void CurrencyDaoOnline::Put(SerializedCurrencies currencies, Moment asked) {
  const auto before = balances.Known();
  balances.Put(CurrencyAmounts(std::move(currencies)), asked);
  if (before)
    GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualTransaction(
        balances.Known()->GetDelta(*before));
  events.OnUpdateCache();
}

void CurrencyDaoOnline::InvalidateCache() {
  balances.Invalidate();
  events.OnInvalidateCache();
}

}  // namespace Gavelon
