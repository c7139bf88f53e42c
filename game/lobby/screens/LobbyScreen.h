#pragma once

#include "engine/ui/Label.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The lobby: shows the player's avatar, name and balances.
class LobbyScreen final : public Component {
 public:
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
