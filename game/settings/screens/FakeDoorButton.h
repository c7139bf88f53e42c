#pragma once

#include <string>

#include "engine/ui/Widgets.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/settings/FakeDoor.h"

namespace Gavelon {

// Hides its object unless the door is shown. A tap opens the popup with the door's questions.
class FakeDoorButton final : public Component {
 public:
  FakeDoor door;

  void Started() override;

 private:
  void OpenFakeDoorPopup();
};

// The lobby's door to the bidders' clubs.
void AddClubsButton(WidgetParent column);

// Asks two questions with yes and no. The second one comes after a yes to the first.
class FakeDoorPopup final : public BasicPopup {
 public:
  FakeDoor door;
  Ref<Widget> stepOne;
  Ref<Widget> stepTwo;

  void ChangeStep();  // to the second question
  void Finish();      // with a yes to it
};

void BuildFakeDoorPopup(Object& root);

}  // namespace Gavelon
