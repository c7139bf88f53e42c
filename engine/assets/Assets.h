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

// Reads text files and pictures below assets/. An asset is named by its path without the extension ("Audio/Mixer").
//
//   auto mixer = System<Assets>().ReadText("Audio/Mixer");  // empty when there is no such file
//   PicturePtr face = co_await System<Assets>().LoadPicture("Portraits/" + id, "Portraits/default");
//
// - The Read functions are synchronous: use them for what a screen can't open without. The Load functions finish in a
//   later frame, or at once when the picture is already in use.
// - A picture is shared, and freed with its last PicturePtr. A component's task that awaits a picture is cancelled
//   with the component, so no picture arrives too late.
// - A key without a file is drawn (see engine/drawing/Drawings.h). One without a drawing gives a placeholder, so only
//   HasPicture can tell that a picture is missing.
// - Keys may contain ids from a server. A key that would lead out of assets/ finds nothing.
class Assets : public Owner {
 public:
  static constexpr bool IsSystem = true;

  explicit Assets(std::filesystem::path root = FindFolder());

  std::optional<std::string> ReadText(std::string_view path) const;
  PicturePtr ReadPicture(std::string_view key);
  // The paths of all text files in a folder and its subfolders, in alphabetical order.
  std::vector<std::string> TextsIn(std::string_view folder) const;

  bool HasText(std::string_view path) const;
  // Whether the key has a file or a drawing of its own.
  bool HasPicture(std::string_view key) const;

  // Loads `fallback` instead, if there is one and `key` has no picture of its own.
  Task<PicturePtr> LoadPicture(std::string key, std::string fallback = {});
  Task<std::optional<std::string>> LoadText(std::string path);

  // For tests: the keys whose load fails and gives null, and the duration of a load in seconds of game time.
  std::set<std::string, std::less<>> Missing;
  double LoadTime = 0;

  const std::filesystem::path& Folder() const { return folder; }
  // Looks for assets/ in the folder of the executable, then in its parent folders.
  static std::filesystem::path FindFolder();

 private:
  bool IsReadable(std::string_view key) const;
  std::filesystem::path FileOf(std::string_view path, std::initializer_list<std::string_view> extensions) const;

  std::filesystem::path folder;
  std::map<std::string, std::weak_ptr<const Picture>, std::less<>> cache;
};

}  // namespace Engine
