#include "game/core/popups/screens/PopupWait.h"

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/ui/Widgets.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/popups/PopupWaitSignal.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/BusyFlag.h"

namespace Gavelon {

PopupWaitController::PopupWaitController(SignalBoard& board) : signalBoard(board) {
  board.AddPublishListener<PopupWaitSignal>(*this, [this](const PopupWaitSignal&) { FollowBoard(); });
  board.AddUnpublishListener<PopupWaitSignal>(*this, [this](const PopupWaitSignal&) { FollowBoard(); });
}

void PopupWaitController::FollowBoard() {
  if (!following.IsRunning()) following = OpenOrClose();
}

// Looks at the board at the end of the frame, so that a signal that replaces another leaves the popup open.
Task<> PopupWaitController::OpenOrClose() {
  auto& scenes = System<Scenes>();
  co_await EndOfFrame();
  while (signalBoard.HasPublishedSignal<PopupWaitSignal>() != scenes.IsLoaded(POPUP_SCENE_NAME)) {
    if (scenes.IsLoaded(POPUP_SCENE_NAME))
      co_await scenes.Unload(POPUP_SCENE_NAME);
    else
      co_await scenes.LoadAdditive(POPUP_SCENE_NAME);
  }
}

// The server may be silent for long. The screen below shows for itself that it is still busy.
static Task<> GiveWay(Ref<BasicPopup>) {
  co_await Seconds(BusyFlag::LongestLock);
  GameServices::GetService<SignalBoard>().Unpublish<PopupWaitSignal>();
}

void BuildPopupWait(Object& root) {
  auto& popup = root.Add<BasicPopup>();
  popup.ShouldHandleBackKey = false;
  GiveWay(popup);
  Stack& panel = AddPopup(root, Localized("PopupWaitTitle"));
  AddSpinner(panel).Sized(160, 160);
  if (const auto signal = GameServices::GetService<SignalBoard>().Look<PopupWaitSignal>())
    AddParagraph(panel, "Message", Localized(signal->customMessageLocalize));
}

}  // namespace Gavelon
