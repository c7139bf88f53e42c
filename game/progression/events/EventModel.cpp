#include "game/progression/events/EventModel.h"

#include <algorithm>

#include "engine/core/Runtime.h"
#include "game/core/api/ServerClock.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/cities/CityRules.h"

namespace Gavelon {

std::vector<const EventsConfig*> EventModel::GetActiveEvents() const {
  const DateTime now = System<ServerClock>().UtcNow();
  std::vector<const EventsConfig*> active;
  for (const EventsConfig& event : GetAllEvents())
    if (event.EndDate > now) active.push_back(&event);
  std::ranges::stable_sort(active, {}, &EventsConfig::EndDate);
  return active;
}

const RewardConfig* EventModel::GetPrize(std::string_view eventId, int place) const {
  const EventsConfig* event = events.GetConfig(eventId);
  if (!event || place < 0 || place > 1 || place >= std::ssize(event->Prizes)) return nullptr;
  const std::vector<RewardConfig>& rewards = event->Prizes[static_cast<std::size_t>(place)].rewards;
  return rewards.empty() ? nullptr : &rewards.front();
}

Task<bool> EventModel::HasMinimumMoneyForEvent(const EventsConfig* event) {
  co_return HasMinimumMoney(*event, *co_await currencyModel.Require());
}

Task<bool> EventModel::HasMinimumTicketsForEvent(const EventsConfig* event) {
  co_return MeetsEntryCost(*event, *co_await currencyModel.Require());
}

}  // namespace Gavelon
