#pragma once

#include <string>

#include "engine/core/Component.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A screen that shows a name for a moment and leads on by itself; a touch leads on at once.
class SplashScreenBehaviour final : public Component {
 public:
  double timetoHoldOnTheScreen = 1;
  std::string sceneName;  // what follows
  bool canSkipScene = true;

  void Started() override;

 private:
  Task<> Hold();
  void Skip();
  void ChangeScene();

  Task<> task;
};

// Who made the game.
void BuildPublisherSplash(Object& root);

}  // namespace Gavelon
