#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A scene that a root screen opens over itself.
struct SceneConfig {
  std::string SceneName;
  std::string GroupId = {};
  bool IsGroupExclusive = false;  // the others of its group close when it has opened
};

// Opens and closes the panels of a root screen, each at most once at a time. The screen holds the controller as a
// member and lists its scenes:
//
//   SceneFlowController panels{{{.SceneName = "StoreUI"}, {.SceneName = "CatalogUI", .GroupId = "PawnShop"}}};
//
//   panels.SetCallbackEventForScene("StoreUI", [this] { HideMainView(); }, [this] { ShowMainView(); });
//   co_await panels.LoadSceneAsync("StoreUI");
//
// Callbacks run for what the controller opens and closes; a popup that closes itself calls none. Scenes that aren't
// listed are left alone. One that takes the place of the screen itself is no panel: System<Scenes>().Load opens it.
class SceneFlowController : public Owner {
 public:
  explicit SceneFlowController(std::vector<SceneConfig> config);

  // Throws when the scene isn't listed.
  void SetCallbackEventForScene(std::string_view sceneName, std::function<void()> load,
                                std::function<void()> unload = nullptr);

  // Ends when the scene is there, whoever asked for it first.
  Task<> LoadSceneAsync(std::string_view sceneName);
  Task<> UnloadSceneAsync(std::string_view sceneName);
  void UnloadScenes();
  void UnloadScenesByGroup(std::string_view groupId, std::string_view sceneToKeep = {});

  bool IsSceneLoaded(std::string_view sceneName) const;

 private:
  struct Panel {
    SceneConfig config;
    std::function<void()> load;
    std::function<void()> unload;
    Task<> opening;
    Task<> closing;
  };

  Panel* Find(std::string_view sceneName);
  Task<> Open(std::string sceneName);
  Task<> Close(std::string sceneName);

  std::vector<Panel> panels;  // stays as long as it is from the start
};

}  // namespace Gavelon
