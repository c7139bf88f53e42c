#pragma once

#include "engine/core/Object.h"
#include "engine/core/Task.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Shows the please-wait popup exactly while a PopupWaitSignal is on the board, even if the screen changes meanwhile.
class PopupWaitController final : public Owner {
 public:
  static constexpr char POPUP_SCENE_NAME[] = "PopupWait";

  explicit PopupWaitController(SignalBoard& board);

 private:
  void FollowBoard();
  Task<> OpenOrClose();

  SignalBoard& signalBoard;
  Task<> following;
};

void BuildPopupWait(Object& root);

}  // namespace Gavelon
