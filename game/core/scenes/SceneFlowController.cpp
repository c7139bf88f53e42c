#include "game/core/scenes/SceneFlowController.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/core/Runtime.h"
#include "engine/core/Waits.h"

namespace Gavelon {

SceneFlowController::SceneFlowController(std::vector<SceneConfig> config) {
  for (SceneConfig& scene : config) {
    if (Find(scene.SceneName)) throw std::invalid_argument("The scene " + scene.SceneName + " is listed twice");
    panels.push_back({.config = std::move(scene)});
  }
}

SceneFlowController::Panel* SceneFlowController::Find(std::string_view sceneName) {
  const auto found = std::ranges::find(panels, sceneName, [](const Panel& panel) { return panel.config.SceneName; });
  return found == panels.end() ? nullptr : &*found;
}

void SceneFlowController::SetCallbackEventForScene(std::string_view sceneName, std::function<void()> load,
                                                   std::function<void()> unload) {
  Panel* panel = Find(sceneName);
  if (!panel) throw std::invalid_argument("Scene config not found.");
  panel->load = std::move(load);
  panel->unload = std::move(unload);
}

Task<Ref<Object>> SceneFlowController::LoadSceneAsync(std::string sceneName, Scenes::BeforeBuild beforeBuild) {
  const Scenes& scenes = System<Scenes>();
  Panel* panel = Find(sceneName);
  if (!panel) co_return nullptr;
  if (panel->closing.IsRunning()) co_await panel->closing;
  if (!scenes.IsLoadedOrLoading(sceneName)) panel->opening = Open(sceneName, std::move(beforeBuild));
  if (panel->opening.IsRunning()) co_await panel->opening;
  co_await Until([&] { return scenes.IsLoaded(sceneName) || !scenes.IsLoadedOrLoading(sceneName); });
  co_return scenes.FindRoot(sceneName);
}

Task<> SceneFlowController::Open(std::string sceneName, Scenes::BeforeBuild beforeBuild) {
  const Ref<Object> root = co_await System<Scenes>().LoadAdditive(sceneName, std::move(beforeBuild));
  const Panel& panel = *Find(sceneName);
  // The load was cancelled, or another panel of the group has opened in the same frame.
  if (!root || panel.closing.IsRunning()) co_return;
  if (panel.load) panel.load();
  if (panel.config.IsGroupExclusive) UnloadScenesByGroup(panel.config.GroupId, sceneName);
}

Task<> SceneFlowController::UnloadSceneAsync(std::string_view sceneName) {
  Panel* panel = Find(sceneName);
  if (!panel) return {};
  if (!panel->closing.IsRunning() && System<Scenes>().IsLoadedOrLoading(sceneName))
    panel->closing = Close(panel->config.SceneName);
  return panel->closing;
}

Task<> SceneFlowController::FinishClosing(std::string sceneName) {
  const Panel* panel = Find(sceneName);
  if (panel && panel->closing.IsRunning()) co_await panel->closing;
}

Task<> SceneFlowController::Close(std::string sceneName) {
  co_await System<Scenes>().Unload(sceneName);
  if (const Panel& panel = *Find(sceneName); panel.unload) panel.unload();
}

void SceneFlowController::UnloadScenes() {
  for (const Panel& panel : panels) UnloadSceneAsync(panel.config.SceneName);
}

void SceneFlowController::UnloadScenesByGroup(std::string_view groupId, std::string_view sceneToKeep) {
  for (const Panel& panel : panels)
    if (panel.config.GroupId == groupId && panel.config.SceneName != sceneToKeep)
      UnloadSceneAsync(panel.config.SceneName);
}

bool SceneFlowController::IsSceneLoaded(std::string_view sceneName) const {
  return System<Scenes>().IsLoaded(sceneName);
}

}  // namespace Gavelon
