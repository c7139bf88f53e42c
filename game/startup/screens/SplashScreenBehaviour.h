#pragma once

#include <string>

#include "engine/core/Component.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Shows its scene for a moment, then loads the next one. A touch skips the wait.
class SplashScreenBehaviour final : public Component {
 public:
  double timetoHoldOnTheScreen = 1;
  std::string sceneName;  // the next scene
  bool canSkipScene = true;

  void Started() override;

 private:
  Task<> Hold();
  void Skip();
  void ChangeScene();

  Task<> task;
};

// The publisher's logo.
void BuildPublisherSplash(Object& root);

}  // namespace Gavelon
