#pragma once

#include <string>
#include <string_view>

#include "engine/assets/Picture.h"
#include "engine/core/Component.h"
#include "engine/data/Enum.h"
#include "framework/KvKit.h"

namespace KvKit {

enum class ApplicationResolution { hd, sd, ld, general };
BOOST_DESCRIBE_ENUM(ApplicationResolution, hd, sd, ld, general)

struct SpriteManagerEntry {
  std::string filePath;
};

// Loads pictures that exist in three sizes, in the folders HD, SD and LD. When a SpriteManager starts, it chooses the
// variant for the whole game by the screen's height; until then, pictures come from the path as it is given.
//
//   root.Add<SpriteManager>();
//   image.SetPicture(SpriteManager::LoadSprite("UI/coin"));  // later: UI/LD/coin, on a screen 568 pixels high
class SpriteManager final : public Component {
 public:
  struct Variant {
    static constexpr bool IsSystem = true;

    ApplicationResolution currentResolution = ApplicationResolution::general;
    float scaleFactor = 0;         // the size of its pictures, where HD is 1
    float inverseScaleFactor = 0;  // the scale that shows them as large as LD
  };
  static const Variant& Current();
  static void SetResolutionVariant();

  // Null if there is no such picture. With `dirtyPath`, the path may name a variant folder, which is ignored.
  static PicturePtr LoadSprite(std::string_view path, bool dirtyPath = false);

  static std::string GetLocation(std::string_view path, ApplicationResolution variant);  // "a/b" in hd is "a/HD/b"
  static std::string CleanPath(std::string_view path);                                   // "a/HD/b" is "a/b"
  static bool IsVariantFolder(std::string_view folderName);

  void Started() override { SetResolutionVariant(); }
};

}  // namespace KvKit
