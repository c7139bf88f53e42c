#include "framework/services/shop/KvShop.h"

#include "engine/core/PlatformInfo.h"
#include "framework/core/app/KvAppLifecycleManager.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/services/shop/CreditManager.h"
#include "framework/services/shop/DummyIAPManager.h"
#include "framework/services/shop/EngineIAPManager.h"
#include "framework/services/shop/ShopManager.h"

namespace KvKit {

std::unique_ptr<IIAPManager> IAPManagerFactory::Create() {
  if (BuildConfig::Get().dummyIap || System<PlatformInfo>().IsEditor) return std::make_unique<DummyIAPManager>();
  return std::make_unique<EngineIAPManager>(System<Vendors::IBilling>());
}

void KvShop::InitializeCreditsOnly(KvAppLifecycleManager& lifecycleManager) {
  auto& runtime = Runtime::Current();
  if (!runtime.Has<CreditManager>()) lifecycleManager.RegisterModule(runtime.Provide<CreditManager>());
}

void KvShop::Initialize(KvAppLifecycleManager& lifecycleManager) {
  auto& runtime = Runtime::Current();
  InitializeCreditsOnly(lifecycleManager);
  if (!runtime.Has<IIAPManager>())
    lifecycleManager.RegisterModule(runtime.Keep<IIAPManager>(IAPManagerFactory::Create()));
  if (!runtime.Has<ShopManager>()) lifecycleManager.RegisterModule(runtime.Provide<ShopManager>(IAP(), Credits()));
}

}  // namespace KvKit
