#pragma once

#include <deque>
#include <string_view>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/progression/events/EventsConfig.h"

namespace Gavelon {

class CurrencyModel;

// The time-limited events, and whether the player may enter one. Every task throws as CurrencyModel::Require() does.
class EventModel : public Owner {
 public:
  EventModel(CurrencyModel& balances, const EventsRepository& records) : currencyModel(balances), events(records) {}

  const std::deque<EventsConfig>& GetAllEvents() const { return events.GetAllConfigs(); }
  // Those that haven't ended, the first to end first. The start date doesn't matter.
  std::vector<const EventsConfig*> GetActiveEvents() const;

  // What the player has won with this place, counted from 0. Null when the event is unknown or has no prize for it.
  const RewardConfig* GetPrize(std::string_view eventId, int place) const;

  Task<bool> HasMinimumMoneyForEvent(const EventsConfig* event);
  Task<bool> HasMinimumTicketsForEvent(const EventsConfig* event);

 private:
  CurrencyModel& currencyModel;
  const EventsRepository& events;
};

}  // namespace Gavelon
