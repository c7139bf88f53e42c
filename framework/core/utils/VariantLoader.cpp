/*
 * Loads two asset bundles in turn, stores them in the VariantBundles system and then opens a
 * scene. The scene is loaded last, so both fields are already set when it reads them. A bundle
 * that fails to load is logged and stored as null, and the sequence goes on.
 */
#include "framework/core/utils/VariantLoader.h"

#include "engine/assets/BundleLoader.h"
#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/ui/Display.h"

namespace KvKit {

namespace {

// Only these exact heights count, not a range: 960 and 2400 both give "sd".
bool IsHighDefinition(float height) { return height == 900 || height == 1080 || height == 1200; }

// The texts are taken by value because the coroutine needs failure after its wait, when the
// caller's temporary strings may be gone.
Task<BundlePtr> LoadOrLog(std::string name, std::string failure) {
  const BundleResult loaded = co_await LoadBundle(System<VariantBundles>().BasePath / name);
  if (!loaded.Bundle) Engine::LogInfo(failure);
  co_return loaded.Bundle;
}

}  // namespace

Task<> VariantLoader::Load() {
  auto& bundles = System<VariantBundles>();
  const std::string variant = IsHighDefinition(System<Display>().Pixels.y) ? "hd" : "sd";
  bundles.Sprites = co_await LoadOrLog("sprites." + variant, "load " + variant + " failed");
  bundles.Scenes = co_await LoadOrLog("scenes", "load scene failed");
  System<Scenes>().Load("Demo");
}

}  // namespace KvKit
