#pragma once

#include <filesystem>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Object.h"

namespace Testing {

class Stage;

// Saves a picture of each of the game's scenes that a test opens, in every language. `./test --pictures` turns this on
// through the environment variable SCENE_PICTURES, which names the folder.
//
// The test doesn't notice: the game runs ahead in a forked process until the scene has settled, and the data folder is
// restored afterwards. Files are named "<scene>.<variant>.<language>.png". A scene that shows other objects than before
// is a new variant; one that only shows other values is not. Tests that run a second thread can't fork and are skipped.
class ScenePictures {
 public:
  // Nothing unless the variable is set. Call it while no game is running.
  static std::optional<ScenePictures> FromEnvironment();

  // Notes the scenes that open in the running game, for as long as the subscription lives.
  Engine::Subscription Watch();
  // Call it after each frame.
  void SaveNewScenes(const Stage& stage);

 private:
  explicit ScenePictures(std::filesystem::path target);
  void SaveWhenSettled(const Stage& stage, const Engine::Ref<Engine::Object>& root) const;
  void Save(const Stage& stage, const Engine::Object& root) const;

  std::filesystem::path folder;
  std::set<std::string> gameScenes;  // as opposed to those that tests invent
  std::vector<Engine::Ref<Engine::Object>> opened;
};

}  // namespace Testing
