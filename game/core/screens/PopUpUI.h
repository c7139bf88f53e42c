#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Why the game can't go on: it has lost the connection, is too old, or the servers are down for maintenance. The scene
// is empty until one of the three opens in it.
class PopUpUI final : public Component {
 public:
  static constexpr char SceneName[] = "PopupUI";

  void EnableErrorPopUp(const std::string& errorCode);  // the player can close it; the game tries on behind it
  void EnableUpdatePopUp();                             // leads to the store, and nowhere else
  void EnableServerMaintenancePopup();                  // starts the game anew

 private:
  void OnClickUpdate();
  void OnClickRetry();
};

void BuildPopUpUI(Object& root);

// Open the popup over whatever is there. One that is on the screen already stays as it is.
Task<> OpenConnectionErrorPopup(std::string errorCode);
Task<> OpenRequiredUpdatePopup();
Task<> OpenServerMaintenancePopup();

}  // namespace Gavelon
