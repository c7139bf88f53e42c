#pragma once

#include <string>
#include <utility>

#include "engine/core/Component.h"
#include "engine/ui/Button.h"
#include "engine/ui/Theme.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/Gavelon.h"

namespace Gavelon {

// What all popups do: the back key and a button close them; they leave with their animation, and their scene goes with
// them. A popup on its way out no longer reacts, so nothing is answered or bought twice. It is a scene of its own,
// opened over another one:
//
//   class SeasonPopup final : public BasicPopup { ... };          // what is special about this one
//
//   void BuildSeasonPopup(Object& root) {
//     auto& popup = root.Add<SeasonPopup>();
//     auto& panel = AddPopup(root, Localized("SeasonTitle"));
//     popup.okButton = AddButton(panel, "Ok", Localized("ButtonOk"));
//   }
//
//   co_await ShowPopup("SeasonPopup");                            // ends when the player has closed it
//   co_await ShowPopup("SeasonPopup", SeasonResult{.Place = 3});  // its Created takes the record off the signal board
class BasicPopup : public Component {
 public:
  Ref<Button> okButton;             // closes the popup; it may have none
  bool ShouldHandleBackKey = true;  // whether the back key closes it; what is behind never hears the key

  void Started() override;

  // The player's way out, with its sound.
  void ClosePopup();

 protected:
  // Whatever else closes it: an answer, a purchase. Only the first call counts.
  void Close();

  // Override it to tell others: await Leave, tell them, and end with RemoveScene.
  virtual Task<> DoClose();
  Task<> Leave(double seconds = Theme::PopupExit);
  void RemoveScene();

  virtual void HandleBackKey();

 private:
  bool isClosing = false;
};

// Opens a popup's scene over whatever is there, and ends when it has gone again, whichever way.
Task<> ShowPopup(std::string sceneName);

template <class Record>
Task<> ShowPopup(std::string sceneName, Record record) {
  GameServices::GetService<SignalBoard>().Publish(std::move(record));
  return ShowPopup(std::move(sceneName));
}

}  // namespace Gavelon
