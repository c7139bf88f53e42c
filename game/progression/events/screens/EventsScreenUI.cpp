#include "game/progression/events/screens/EventsScreenUI.h"

#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/api/RequestFailure.h"
#include "game/progression/events/EventModel.h"
#include "game/progression/events/screens/EventPrefabUI.h"

namespace Gavelon {

Task<> EventsScreenUI::ShowEvents() {
  auto& model = GameServices::GetService<EventModel>();
  try {
    for (const EventsConfig* event : model.GetActiveEvents()) {
      const bool hasMoney = co_await model.HasMinimumMoneyForEvent(event);
      const bool hasTickets = co_await model.HasMinimumTicketsForEvent(event);
      postcards->AddPage(event->Id, AddEventCard).Init(*event, hasMoney, hasTickets);
    }
  } catch (const RequestFailureException&) {
    // There are no balances. The currency model has reported that, and the lobby opens the router.
  }
}

void BuildEventsScreen(Object& root) {
  auto& screen = root.Add<EventsScreenUI>();
  screen.postcards = AddPostcardScreen(root, "Events", Localized("LobbyEvents"));
}

}  // namespace Gavelon
