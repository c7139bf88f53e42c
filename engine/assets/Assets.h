#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/Picture.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"

namespace Engine {

// The game's texts and pictures: files below assets/, named by their path without its ending ("Audio/Mixer").
//
//   auto mixer = System<Assets>().ReadText("Audio/Mixer");                       // at once; nothing when there is none
//   PicturePtr face = co_await System<Assets>().LoadPicture("Characters/" + id, "Characters/default");
//
// - Read... answers at once and is for what a screen can't do without. Load... answers in a later frame, or at once
//   when somebody still shows the same picture.
// - A picture is shared and lives as long as somebody holds it: a component that is destroyed releases its own. A task
//   of the component that awaits one ends with it, so no picture comes late.
// - Every key has a picture: one without a file is drawn from its key. `Missing` names the exceptions.
// - Keys may hold ids from a server: one that would lead out of assets/ names nothing.
class Assets : public Owner {
 public:
  static constexpr bool IsSystem = true;

  explicit Assets(std::filesystem::path root = FindFolder());

  std::optional<std::string> ReadText(std::string_view path) const;
  PicturePtr ReadPicture(std::string_view key);
  // The paths of all texts in a folder and below it, in alphabetical order.
  std::vector<std::string> TextsIn(std::string_view folder) const;

  bool HasText(std::string_view path) const;
  bool HasPicture(std::string_view key) const;

  // The picture, or that of the other key, or nothing.
  Task<PicturePtr> LoadPicture(std::string key, std::string fallback = {});
  Task<std::optional<std::string>> LoadText(std::string path);

  // For tests and trials: keys without any picture, and how long a load takes, in seconds of game time.
  std::set<std::string, std::less<>> Missing;
  double LoadTime = 0;

  // assets/ beside the program or above it: the source tree, or where the game was installed.
  static std::filesystem::path FindFolder();

 private:
  std::filesystem::path FileOf(std::string_view path, std::initializer_list<std::string_view> endings) const;

  std::filesystem::path folder;
  std::map<std::string, std::weak_ptr<const Picture>, std::less<>> shown;
};

}  // namespace Engine
