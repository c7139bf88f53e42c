/*
 * Picks one of three picture variants by the display's height and inserts its folder into the
 * paths of pictures. The choice is kept in a system, so LoadSprite follows it everywhere once
 * SetResolutionVariant has run.
 */
#include "framework/core/ui/components/SpriteManager.h"

#include <fmt/format.h>

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/data/Text.h"
#include "engine/ui/Display.h"

namespace KvKit {

using enum ApplicationResolution;

const SpriteManager::Variant& SpriteManager::Current() { return System<Variant>(); }

void SpriteManager::SetResolutionVariant() {
  const float height = System<Display>().Pixels.y;
  // Both limits belong to the smaller variant: 1136 is still sd and 568 still ld.
  System<Variant>() = height > 1136  ? Variant{hd, 1, 0.25f}
                      : height > 568 ? Variant{sd, 0.5f, 0.5f}
                                     : Variant{ld, 0.25f, 1};
}

PicturePtr SpriteManager::LoadSprite(std::string_view path, bool dirtyPath) {
  std::string key = dirtyPath ? CleanPath(path) : std::string(path);
  if (Current().currentResolution != general) key = GetLocation(key, Current().currentResolution);
  return System<Assets>().HasPicture(key) ? System<Assets>().ReadPicture(key) : nullptr;
}

std::string SpriteManager::GetLocation(std::string_view path, ApplicationResolution variant) {
  // Without a slash, rfind returns npos, and adding 1 wraps it to 0, so the whole path is the
  // name.
  const size_t name = path.rfind('/') + 1;
  return fmt::format("{}{}/{}", path.substr(0, name), ToUpper(EnumName(variant)), path.substr(name));
}

std::string SpriteManager::CleanPath(std::string_view path) {
  const std::vector<std::string_view> parts = Split(path, '/');
  std::string clean;
  // The last part is recognised by its address, so the loop must run over references, not copies.
  for (const std::string_view& part : parts)
    if (!IsVariantFolder(part)) clean.append(part).append(&part == &parts.back() ? "" : "/");
  return clean;
}

bool SpriteManager::IsVariantFolder(std::string_view folderName) {
  // Unknown names count as general, and so are no variant folders.
  return EnumValue<ApplicationResolution>(ToLower(folderName)).value_or(general) != general;
}

}  // namespace KvKit
