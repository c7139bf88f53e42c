#pragma once

#include <vector>

#include "engine/motion/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The gate of the storage yard, which covers the match until it starts. Then the gate opens and the panel removes
// itself; in a match that has started before, it does so at once.
class WaitingForOtherPlayersUI final : public Component {
 public:
  // Call it when the match has started. Finishes when the gate has opened.
  Task<> Opened();

  Ref<Animator> anim;
  Ref<Label> message;

  void Created() override;

 private:
  Task<> OpenAndLeave();

  Completion<> opened;
};

// Drives up a truck for each opponent who has joined, and lets the player cancel until the match starts.
class WaitingPlayersController final : public Component {
 public:
  std::vector<Ref<Animator>> trucks;
  Ref<Button> cancelButton;

  void Created() override;
  void Update() override;

 private:
  void Cancel();
};

WaitingForOtherPlayersUI& AddWaitingRoom(Object& parent);

}  // namespace Gavelon
