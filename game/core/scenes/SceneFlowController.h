#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Scenes.h"
#include "engine/core/Task.h"
#include "game/Gavelon.h"

namespace Gavelon {

// A scene that a root screen opens over itself.
struct SceneConfig {
  std::string SceneName;
  std::string GroupId = {};
  bool IsGroupExclusive = false;  // opening it closes the other scenes of its group
};

// Opens and closes the panels of a root screen, each at most once at a time. The screen holds the controller as a
// member and lists its scenes:
//
//   SceneFlowController panels{{{.SceneName = "StoreUI"}, {.SceneName = "CatalogUI", .GroupId = "PawnShop"}}};
//
//   panels.SetCallbackEventForScene("StoreUI", [this] { HideMainView(); }, [this] { ShowMainView(); });
//   co_await panels.LoadSceneAsync("StoreUI", WithRecord(StoreSection::Gems));
//
// The callbacks run only when the controller opens or closes a panel, not when a panel closes itself. The controller
// ignores scenes that aren't listed. To replace the screen itself, use Scenes::Load.
class SceneFlowController : public Owner {
 public:
  explicit SceneFlowController(std::vector<SceneConfig> config);

  // Throws when the scene isn't listed.
  void SetCallbackEventForScene(std::string_view sceneName, std::function<void()> load,
                                std::function<void()> unload = nullptr);

  // Returns the panel's root once it is open, or an empty Ref if it didn't open. If the panel is open or loading
  // already, it isn't opened again and `beforeBuild` doesn't run. One that is closing is opened anew after that.
  Task<Ref<Object>> LoadSceneAsync(std::string sceneName, Scenes::BeforeBuild beforeBuild = nullptr);
  Task<> UnloadSceneAsync(std::string_view sceneName);
  // Waits for a panel that is closing, and for its callback.
  Task<> FinishClosing(std::string sceneName);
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
  Task<> Open(std::string sceneName, Scenes::BeforeBuild beforeBuild);
  Task<> Close(std::string sceneName);

  std::vector<Panel> panels;  // never resized after construction, so tasks may keep pointers into it
};

}  // namespace Gavelon
