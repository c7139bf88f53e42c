#pragma once

#include <string>

#include "engine/ui/Widgets.h"
#include "game/core/screens/CountdownLabel.h"
#include "game/progression/events/EventsConfig.h"

namespace Gavelon {

// The card of a running event: what it is, when it ends, its first two prizes, and what it asks for. Both powers come
// along to its matches. It shows what it was told when it opened; only the countdown goes on.
class EventPrefabUI final : public Component {
 public:
  Ref<Image> eventPhoto;
  Ref<Image> eventBadge;
  Ref<Label> eventName;
  Ref<CountdownLabel> eventDateTime;
  Ref<Widget> prizes;
  Ref<Label> eventMoneyRequired;
  Ref<IconLabel> eventTicketsRequired;
  Ref<Widget> notEnoughMoneyWarning;
  Ref<Widget> notEnoughTicketsWarning;
  Ref<Button> playButton;

  // Call it once.
  void Init(const EventsConfig& eventsConfig, bool playerHasMinimumMoney, bool playerHasMinimumTickets);

 private:
  void ShowRequirements(const EventsConfig& eventsConfig);
  void Play() const;

  std::string eventId;
};

// The event's prizes for the first two places, as two cells of a row. A place without a prize has no cell.
inline constexpr float EventPrizeHeight = 196;
void AddEventPrizes(Widget& row, const EventsConfig& eventsConfig);

// A countdown to an event's end in this label: "1d 00h 05m" or "23h 59m 59s".
CountdownLabel& AddEventCountdown(Label& text);

EventPrefabUI& AddEventCard(WidgetParent page);

}  // namespace Gavelon
