#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/core/popups/screens/BasicPopup.h"
#include "game/progression/cities/UnlockLevelDialog.h"

namespace Gavelon {

// The record of the scene "UnlockNewCity". The rank must have a dialog.
struct TriggerNewLevelUnlockDialogSignal {
  int Rank = 2;
};

// The boss of a new city introduces himself. A tap anywhere, or the back key, goes on to the next line, and after the
// last one back to the lobby.
class InitNewLevelAnimationController final : public BasicPopup {
 public:
  static constexpr char SceneName[] = "UnlockNewCity";

  // The dialog of the player's rank, if it is due: after each level-up, until the player has read it.
  static Task<const UnlockLevelDialog*> CheckConfigs();

  const UnlockLevelDialog* dialog = nullptr;
  Ref<Label> charDialog;
  Ref<Widget> bubble;

  void Started() override;
  void Continue();

 private:
  void HandleBackKey() override { Continue(); }
  void Say();

  std::size_t line = 0;
};

void BuildUnlockNewCity(Object& root);

}  // namespace Gavelon
