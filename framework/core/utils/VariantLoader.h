#pragma once

#include <filesystem>

#include "engine/assets/AssetBundle.h"
#include "engine/core/Component.h"
#include "framework/KvKit.h"

namespace KvKit {

// Where VariantLoader looks for its bundles, and what it has found. A bundle that could not be loaded is null.
struct VariantBundles {
  static constexpr bool IsSystem = true;

  std::filesystem::path BasePath = std::filesystem::current_path() / "Assets/AllMyBundles";
  BundlePtr Sprites;
  BundlePtr Scenes;
};

// Loads the variant of the sprites that suits the screen's height, and the bundle "scenes". Then it opens the scene
// "Demo", which the app registers, and which reads both from System<VariantBundles>().
class VariantLoader final : public Component {
 public:
  void Started() override { Load(); }

 private:
  Task<> Load();
};

}  // namespace KvKit
