#pragma once

#include "engine/ui/Widgets.h"
#include "game/core/screens/CountdownLabel.h"

namespace Gavelon {

// The lobby's round button "Events", with the picture, the name and the time left of the event that ends first. Without
// a running event it is hidden.
class EventLobbyButtonUI final : public Component {
 public:
  Ref<Image> eventAsset;
  Ref<Label> eventTitleTxt;
  Ref<CountdownLabel> timeTxt;

  void Started() override;

 private:
  void ShowNextEvent();
};

EventLobbyButtonUI& AddEventsButton(WidgetParent column);

}  // namespace Gavelon
