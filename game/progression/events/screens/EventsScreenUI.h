#pragma once

#include "game/progression/cities/screens/PostcardScreen.h"

namespace Gavelon {

// The running events, the first to end first. A card is named by its event's id:
//
//   stage.Tap("event01/Play");
class EventsScreenUI final : public Component {
 public:
  Ref<PostcardScreen> postcards;

  void Started() override { ShowEvents(); }

 private:
  Task<> ShowEvents();
};

void BuildEventsScreen(Object& root);

}  // namespace Gavelon
