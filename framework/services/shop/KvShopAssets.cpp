#include "framework/services/shop/KvShopAssets.h"

#include "engine/assets/Assets.h"
#include "engine/core/Runtime.h"
#include "engine/data/Record.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

std::string KvProductConfigStoreInfo::NativeStoreID() const {
  switch (BuildConfig::Get().store) {
    case StoreName::Google:
      return GoogleStoreID;
    case StoreName::Apple:
      return AppleStoreID;
    case StoreName::Amazon:
      return AmazonStoreID;
  }
  return {};
}

std::string KvProductConfigStoreInfo::GetStoreID() const {
  const std::string native = NativeStoreID();
  return native.empty() ? DefaultStoreID : native;
}

template <class Config>
static std::vector<Config> LoadAll() {
  const Assets& assets = System<Assets>();
  std::vector<Config> configs;
  for (const std::string& path : assets.TextsIn("KvShop")) {
    try {
      configs.push_back(FromJson<Config>(std::string_view(assets.ReadText(path).value_or(""))));
    } catch (const JsonError& error) {
      KvDebug::LogError(Format("The asset {0} can't be read: {1}", path, error.what()), "KvShop");
    }
  }
  return configs;
}

std::vector<KvProductConfig> LoadProductConfigs() { return LoadAll<KvProductConfig>(); }
std::vector<KvCreditConfig> LoadCreditConfigs() { return LoadAll<KvCreditConfig>(); }

}  // namespace KvKit
