#pragma once

#include <string>

#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/core/screens/BusyFlag.h"

namespace Gavelon {

// The popup in which the player changes their name. The button and the back key both confirm. It stays open when the
// name can't be saved, and when the field is empty: then the current name comes back. While the server is silent, both
// close it after ten seconds. Others learn the name from the signals in ProfileSignals.h.
//
//   co_await ShowPopup(SceneNameConstants::EditPlayerNameUI);
class EditPlayerNamePanel final : public BasicPopup {
 public:
  static constexpr int MaxLength = 10;

  Ref<TextInput> editPlayerNameField;
  Ref<Label> alertText;
  Ref<Button> button;
  Ref<BusyFlag> busy;

  void Started() override;

 private:
  void HandleBackKey() override { CheckPlayerName(); }
  Task<> ShowCurrentName();
  Task<> CheckPlayerName();
  Task<bool> Save(std::string newName);

  std::string currentPlayerName;
};

void BuildEditPlayerNamePanel(Object& root);

}  // namespace Gavelon
