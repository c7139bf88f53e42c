#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/Gavelon.h"

namespace Gavelon {

// The game's first scene after the framework has started. It downloads missing content, creates the game's services and
// opens the router.
class GameInitialization final : public Component {
 public:
  static constexpr char SceneName[] = "GameInitialization";

  void Started() override { Initialize(); }

 private:
  Task<> Initialize();
  Task<double> GetDownloadSizeInMb(std::vector<std::string> keys);
  Task<> LoadPopupDownloadContent(double size, std::vector<std::string> keys);
  void InitializeGame(SignalDispatcher& dispatcher);
};

void BuildGameInitialization(Object& root);

}  // namespace Gavelon
