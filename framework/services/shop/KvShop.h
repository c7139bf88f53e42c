#pragma once

#include "engine/core/Runtime.h"
#include "framework/KvKit.h"

namespace KvKit {

class CreditManager;
class IIAPManager;
class KvAppLifecycleManager;
class ShopManager;

// What a debug panel may change.
struct DevTools {
  CreditManager& Credits;
};

// The shop layer: products, purchases in the app store, and credits. It knows nothing of the game's offers or of its
// server; game/store/StoreController.h builds on it. An accessor throws until its module has been created.
//
//   KvApp::Initialize(arguments, &splash, nullptr, KvShop::Initialize);
//   label.SetText(KvShop::Shop().GetProduct("gems1")->IAPPrice());
class KvShop {
 public:
  // Both create and register the modules that don't exist yet.
  static void Initialize(KvAppLifecycleManager& lifecycleManager);
  static void InitializeCreditsOnly(KvAppLifecycleManager& lifecycleManager);

  static CreditManager& Credits() { return Runtime::Current().Require<CreditManager>(); }
  static IIAPManager& IAP() { return Runtime::Current().Require<IIAPManager>(); }
  static ShopManager& Shop() { return Runtime::Current().Require<ShopManager>(); }
  static KvKit::DevTools DevTools() { return {Credits()}; }
};

}  // namespace KvKit
