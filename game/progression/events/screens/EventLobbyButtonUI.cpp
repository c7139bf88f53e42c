#include "game/progression/events/screens/EventLobbyButtonUI.h"

#include "engine/assets/Assets.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/AssetConstants.h"
#include "game/core/lobby/screens/LobbyWidgets.h"
#include "game/progression/events/EventModel.h"
#include "game/progression/events/screens/EventPrefabUI.h"

namespace Gavelon {

static std::string PictureOf(const EventsConfig& event) {
  std::string key = "LobbyButton/" + event.Asset;
  if (System<Assets>().HasPicture(key)) return key;
  KvDebug::LogWarning(Format("Failed to load event lobby button! {0} ", event.Asset));
  return DefaultAssets::LobbyButton;
}

void EventLobbyButtonUI::Started() {
  timeTxt->Finished.Listen(*this, [this] { ShowNextEvent(); });
  ShowNextEvent();
}

void EventLobbyButtonUI::ShowNextEvent() {
  const auto events = GameServices::GetService<EventModel>().GetActiveEvents();
  GetObject().SetActive(!events.empty());
  if (events.empty()) return;
  eventAsset->Load(PictureOf(*events.front()));
  LocalizedOr(events.front()->Id, events.front()->Name).PutOn(*eventTitleTxt);
  timeTxt->Start(events.front()->EndDate);
}

EventLobbyButtonUI& AddEventsButton(WidgetParent column) {
  using namespace Theme;
  Stack& group = AddColumn(column, "EventsButton", 20);
  auto& events = group.GetObject().Add<EventLobbyButtonUI>();
  Button& button = AddRoundButton(group, "Events", "");
  events.eventAsset = button.GetObject().GetInChildren<Image>();
  Box& plate = AddWidget<Box>(button, "Plate").Across(Anchor::Bottom, 50, -18, -22);
  plate.Style = Surface(Night, 25, 3);
  Label& time = AddText(plate, "TimeLeft", "", 28, Gold).Filling(8);
  time.Style.weight = FontWeight::Bold;
  time.Style.wraps = false;
  events.timeTxt = AddEventCountdown(time);
  events.eventTitleTxt = AddOutlinedText(group, "Title", "", 28).Across(Anchor::Top, 84, -18);
  events.eventTitleTxt->Style.vertical = Align::Start;  // close to the time left, and apart from the next button
  return events;
}

}  // namespace Gavelon
