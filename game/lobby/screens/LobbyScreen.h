#pragma once

#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Where the player arrives: who they are, and what they have.
class LobbyScreen final : public Component {
 public:
  Ref<Image> picture;
  Ref<Label> playerName;
  Ref<Label> trophies;
  Ref<Label> softCurrency;
  Ref<Label> hardCurrency;
  Ref<Label> energy;

  void Started() override;

 private:
  Task<> ShowPlayer();
  Task<> ShowBalances();
};

void BuildLobby(Object& root);

}  // namespace Gavelon
