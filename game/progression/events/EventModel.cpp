#include "game/progression/events/EventModel.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/cities/CityRules.h"

namespace Gavelon {

std::vector<const EventsConfig*> EventModel::GetActiveEvents() const {
  const DateTime now = System<Clock>().UtcNow();
  std::vector<const EventsConfig*> active;
  for (const EventsConfig& event : GetAllEvents())
    if (event.EndDate > now) active.push_back(&event);
  std::ranges::stable_sort(active, {}, &EventsConfig::EndDate);
  return active;
}

Task<bool> EventModel::HasMinimumMoneyForEvent(const EventsConfig* event) {
  co_return HasMinimumMoney(*event, *co_await currencyModel.Require());
}

Task<bool> EventModel::HasMinimumTicketsForEvent(const EventsConfig* event) {
  co_return MeetsEntryCost(*event, *co_await currencyModel.Require());
}

}  // namespace Gavelon
