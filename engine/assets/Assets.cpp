/*
 * Finds assets by key below one folder and turns them into texts or shared pictures. Every key is
 * checked before it becomes a path, and FileOf then tries the extensions in turn. Pictures pass
 * through a cache of weak pointers, which finds a picture while somebody uses it but doesn't keep
 * it alive. The Load functions wait for LoadTime and then do the same as the Read functions.
 */
#include "engine/assets/Assets.h"

#include <algorithm>

#include "engine/assets/PictureFile.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Waits.h"
#include "engine/data/Files.h"
#include "engine/data/Text.h"
#include "engine/drawing/Drawings.h"

namespace Engine {

namespace fs = std::filesystem;

namespace {

// The order counts: if a text exists with both extensions, the .json file is read.
constexpr auto TextExtensions = {std::string_view(".json"), std::string_view(".txt")};
constexpr auto PictureExtensions = {std::string_view(".png")};

// Whether the path stays inside any folder that it is appended to.
bool StaysInside(std::string_view path) {
  // The length of 2 makes the zero byte part of the search. An empty part covers the empty path, a
  // leading slash as in "/etc" and a double slash as in "a//b".
  return path.find_first_of(std::string_view("\\\0", 2)) == std::string_view::npos &&
         std::ranges::none_of(Split(path, '/'), [](auto part) { return part.empty() || part == "." || part == ".."; });
}

}  // namespace

Assets::Assets(fs::path root) : folder(std::move(root)) {}

// For /game/build/app it tries /game/build, /game and then the root. It looks for
// assets/Localization, so an unrelated folder named assets is passed over. If the link can't be
// read, the path is empty, the loop is skipped and the relative "assets" is returned.
fs::path Assets::FindFolder() {
  std::error_code ignored;
  for (fs::path place = fs::read_symlink("/proc/self/exe", ignored); place.has_relative_path();) {
    place = place.parent_path();
    if (fs::is_directory(place / "assets" / "Localization", ignored)) return place / "assets";
  }
  return "assets";
}

fs::path Assets::FileOf(std::string_view path, std::initializer_list<std::string_view> extensions) const {
  if (!StaysInside(path)) return {};
  for (const std::string_view extension : extensions) {
    // The extension is appended to the text, not replaced in a path, so a key with a dot such as
    // "v1.2" becomes "v1.2.json".
    fs::path file = folder / (std::string(path) + std::string(extension));
    std::error_code ignored;
    if (fs::is_regular_file(file, ignored)) return file;
  }
  return {};
}

bool Assets::HasText(std::string_view path) const { return !FileOf(path, TextExtensions).empty(); }

std::optional<std::string> Assets::ReadText(std::string_view path) const {
  const fs::path file = FileOf(path, TextExtensions);
  if (file.empty()) return std::nullopt;
  auto text = ReadFile(file);
  if (text) return std::move(*text);
  LogError(text.error().Text);
  return std::nullopt;
}

std::vector<std::string> Assets::TextsIn(std::string_view path) const {
  std::vector<std::string> found;
  if (!StaysInside(path)) return found;
  std::error_code ignored;
  for (const auto& entry : fs::recursive_directory_iterator(folder / path, ignored)) {
    if (!entry.is_regular_file(ignored)) continue;
    if (std::ranges::find(TextExtensions, entry.path().extension().string()) == TextExtensions.end()) continue;
    // Names are relative to the root, not to the searched folder, so they can be passed to
    // ReadText as they are.
    found.push_back(entry.path().lexically_relative(folder).replace_extension().generic_string());
  }
  std::ranges::sort(found);
  return found;
}

bool Assets::IsReadable(std::string_view key) const { return StaysInside(key) && !Missing.contains(key); }

bool Assets::HasPicture(std::string_view key) const {
  return IsReadable(key) && (!FileOf(key, PictureExtensions).empty() || System<Drawings>().Knows(key));
}

PicturePtr Assets::ReadPicture(std::string_view key) {
  if (!IsReadable(key)) return nullptr;
  // The entry stays in the map after its picture is freed, and is filled again by the next read.
  std::weak_ptr<const Picture>& known = cache[std::string(key)];
  if (PicturePtr picture = known.lock()) return picture;

  Picture picture;
  if (const fs::path file = FileOf(key, PictureExtensions); !file.empty()) {
    const auto bytes = ReadFile(file);
    auto decoded = bytes ? DecodePicture(*bytes) : std::unexpected(bytes.error().Text);
    if (decoded)
      picture = std::move(*decoded);
    else
      LogError("The picture " + std::string(key) + " can't be read. " + decoded.error());
  }
  // Comes after decoding, because the assignment of the decoded picture replaces the whole object.
  // A file that can't be decoded leaves a picture with just its key.
  picture.Key = key;
  PicturePtr result = std::make_shared<const Picture>(std::move(picture));
  known = result;
  return result;
}

Task<PicturePtr> Assets::LoadPicture(std::string key, std::string fallback) {
  // A key in Missing counts as having no picture, so it gives way to the fallback too. The
  // fallback itself isn't checked.
  if (!fallback.empty() && !HasPicture(key)) key = std::move(fallback);
  // Missing is tested here as well, so that a key fails even while its picture is in use.
  if (const auto known = cache.find(key); known != cache.end() && !Missing.contains(key))
    if (PicturePtr picture = known->second.lock()) co_return picture;
  co_await Seconds(LoadTime);
  // Looks into the cache again, so loads of one key that waited side by side share a picture.
  co_return ReadPicture(key);
}

Task<std::optional<std::string>> Assets::LoadText(std::string path) {
  co_await Seconds(LoadTime);
  co_return ReadText(path);
}

}  // namespace Engine
