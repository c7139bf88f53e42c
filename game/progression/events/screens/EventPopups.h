#pragma once

#include "engine/ui/Widgets.h"
#include "game/core/config/RewardConfig.h"
#include "game/core/popups/screens/BasicPopup.h"

namespace Gavelon {

// The record of the popup "PopUpEventLobbyFinished", which shows what the player has won at an event. The server has
// granted it already.
struct EventPrizeSignal {
  int PlayerPosition = 0;  // 0 is the first place
  RewardConfig Prize;
};
class PopUpEventFinishedUI final : public BasicPopup {
 public:
  Ref<Image> rewardImage;

  void Started() override;

 protected:
  Task<> DoClose() override;
};
void BuildEventFinishedPopup(Object& root);

// Tells what an event is about, and leads to the events screen. Its record is the event:
//
//   ShowPopup(PopUpEventUI::SceneName, *GameServices::GetService<EventsRepository>().GetConfig("event01"));
class PopUpEventUI final : public BasicPopup {
 public:
  static constexpr char SceneName[] = "PopUpEventLobby";

  Ref<Button> goButton;

  void Started() override;

 private:
  void Go();
};
void BuildEventPopup(Object& root);

}  // namespace Gavelon
