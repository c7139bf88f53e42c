#pragma once

#include <vector>

#include "game/auction/hud/screens/PlayerUIController.h"

namespace Gavelon {

// The panels of all players, which live as long as the match. They are connected to their players when the match has
// left WAITING, slide in with the first lot, and leave after the last. An opponent's panel without a player is
// inactive.
class PlayerPanels final : public Component {
 public:
  std::vector<Ref<PlayerUIController>> enemyPanels;  // in the order of GetEnemiesData
  Ref<PlayerUIController> localPanel;
  Ref<Animator> animator;

  void Started() override;

 private:
  void Connect();
  void Show();
  Task<> Leave();

  bool isConnected = false;
};

PlayerPanels& AddPlayerPanels(WidgetParent parent);

}  // namespace Gavelon
