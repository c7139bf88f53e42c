#include "testing/ScenePictures.h"

#include <cstdlib>
#include <fcntl.h>
#include <fmt/format.h>
#include <fstream>
#include <functional>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

#include "framework/services/localization/Localization.h"
#include "game/scenes.h"
#include "testing/Folders.h"
#include "testing/Stage.h"

namespace Testing {

using namespace Engine;
using KvKit::Localization;
namespace fs = std::filesystem;

namespace {

// A scene is shown halfway through its life, which is furthest from both its entrance and its exit. One that stays
// counts as living the maximum; one that closes before the minimum never settles, and is skipped.
constexpr int MinLifetimeInFrames = 60;
constexpr int MaxLifetimeInFrames = 180;

// Returns the number of frames that have passed with the scene open.
int PassWhileOpen(const Ref<Object>& root, int frames) {
  for (int passed = 0; passed < frames; ++passed) {
    Runtime::Current().Frame(1.0 / 60);
    if (!root) return passed;
  }
  return frames;
}

bool HasOtherThreads() { return std::distance(fs::directory_iterator("/proc/self/task"), {}) > 1; }

// Runs the work on a copy of the game, and returns its result, which must lie between 0 and 255.
int RunInFork(const Stage& stage, const std::function<int()>& work) {
  const FolderSnapshot snapshot(stage.DataFolder());
  const pid_t child = fork();
  if (child == 0) {
    dup2(open("/dev/null", O_WRONLY), STDOUT_FILENO);  // failures in frames that the test doesn't play don't count
    [&]() noexcept { _exit(work()); }();
  }
  int status = 0;
  const bool hasExited = child > 0 && waitpid(child, &status, 0) == child && WIFEXITED(status);
  snapshot.Restore();
  return hasExited ? WEXITSTATUS(status) : -1;
}

std::string ActiveNames(const Object& object) {
  if (!object.IsActive()) return {};
  std::string names = object.Name + "/";
  for (const auto& child : object.Children()) names += ActiveNames(*child);
  return names;
}

// Suites run in parallel: the one that creates a variant's first file saves all of its languages.
bool Claim(const fs::path& file) { return std::ofstream(file, std::ios::noreplace).is_open(); }

bool IsScreenEmpty() { return !System<Scenes>().FindFirst<Widget>(); }

}  // namespace

std::optional<ScenePictures> ScenePictures::FromEnvironment() {
  const char* folder = std::getenv("SCENE_PICTURES");
  return folder ? std::optional(ScenePictures(folder)) : std::nullopt;
}

ScenePictures::ScenePictures(fs::path target) : folder(std::move(target)) {
  fs::create_directories(folder);
  Runtime runtime;
  Gavelon::RegisterScenes();
  const auto& scenes = System<Scenes>();
  for (size_t i = 0; !scenes.NameAt(i).empty(); ++i) gameScenes.insert(scenes.NameAt(i));
}

Subscription ScenePictures::Watch() {
  return System<Scenes>().Loaded.Listen([this](const std::string& name) {
    if (gameScenes.contains(name)) opened.emplace_back(*System<Scenes>().FindRoot(name));
  });
}

void ScenePictures::SaveNewScenes(const Stage& stage) {
  for (const Ref<Object>& root : std::exchange(opened, {}))
    if (root && !HasOtherThreads()) SaveWhenSettled(stage, root);
}

void ScenePictures::SaveWhenSettled(const Stage& stage, const Ref<Object>& root) const {
  const int lifetime = RunInFork(stage, [&] { return PassWhileOpen(root, MaxLifetimeInFrames); });
  if (lifetime < MinLifetimeInFrames) return;
  const int status = RunInFork(stage, [&] {
    PassWhileOpen(root, lifetime / 2);
    if (root && !IsScreenEmpty()) Save(stage, *root);
    return 0;
  });
  EXPECT_EQ(status, 0) << "The picture of " << root->Name << " can't be saved";
}

void ScenePictures::Save(const Stage& stage, const Object& root) const {
  const std::string name = fmt::format("{}.{:04x}", root.Name, std::hash<std::string>()(ActiveNames(root)) & 0xffff);
  Localization::Init();
  for (const std::string& language : Localization::Languages()) {
    const fs::path file = folder / fmt::format("{}.{}.png", name, language);
    if (!Claim(file)) return;
    Localization::SetCurrentLanguage(language);
    Runtime::Current().Frame(1.0 / 60);  // removes the widgets that a screen has replaced
    stage.SaveScreenshot(file);
  }
}

}  // namespace Testing
