#include "framework/services/shop/KvProduct.h"

#include <algorithm>
#include <stdexcept>

#include "engine/core/Console.h"
#include "engine/core/Runtime.h"
#include "engine/data/Format.h"
#include "framework/services/shop/CreditManager.h"
#include "framework/services/shop/IIAPManager.h"
#include "framework/services/shop/KvShop.h"

namespace KvKit {

using Vendors::StoreProductType;

static CreditMap ToMap(const std::vector<KvSerialCredit>& credits) {
  CreditMap map;
  for (const KvSerialCredit& credit : credits) map[credit.Name] = credit.Value;
  return map;
}

static std::vector<KvProductPrice> ToPrices(const std::vector<KvCreditBundle>& bundles) {
  std::vector<KvProductPrice> prices;
  for (const KvCreditBundle& bundle : bundles)
    prices.push_back({static_cast<int>(prices.size()), ToMap(bundle.credits)});
  return prices;
}

static StoreProductType ToStoreType(KvProductType type) {
  if (type == KvProductType::KvSubscription) return StoreProductType::Subscription;
  return type == KvProductType::KvNonConsumable ? StoreProductType::NonConsumable : StoreProductType::Consumable;
}

KvProduct::KvProduct(const KvProductConfigEntry& config, KvProductType type, int purchaseCount)
    : Name(config.Name),
      Type(ToStoreType(type)),
      IsIAP(config.isIap),
      Hidden(config.hidden),
      StoreId(IsIAP ? config.storeInfo.GetStoreID() : ""),
      CreditPaymentMethods(ToPrices(config.paymentMethods)),
      CreditsToReceive(ToMap(config.creditsToReceive)),
      BonusToReceive(ToMap(config.bonusToReceive)),
      PurchaseCount(purchaseCount) {
  if (purchaseCount < 0) throw std::out_of_range("purchaseCount");
}

void KvProduct::IncrementCounter() {
  ++PurchaseCount;
  PropertyChanged();
}

bool KvProduct::AlreadyOwns() const {
  return std::ranges::all_of(CreditsToReceive,
                             [](auto& credit) { return KvShop::Credits().GetCreditValue(credit.first) > 0; });
}

bool KvProduct::IsPurchasable() const {
  if (Type == StoreProductType::Consumable) return true;
  if (Type == StoreProductType::NonConsumable) return !AlreadyBought() && !AlreadyOwns();
  const auto info = GetSubscriptionInfo();
  return !info || !IsSubscriptionActive(*info);
}

bool KvProduct::PaymentExists(const KvProductPrice& price) const {
  return price.Id >= 0 && price.Id < std::ssize(CreditPaymentMethods);
}

CreditMap KvProduct::GetPaymentMethod(const KvProductPrice& price) const {
  return PaymentExists(price) ? CreditPaymentMethods[static_cast<std::size_t>(price.Id)].Credits : CreditMap();
}

std::string KvProduct::IAPPrice() const { return KvShop::IAP().GetProductLocalizedPrice(*this); }

std::optional<Vendors::StoreProduct> KvProduct::NativeProduct() const { return KvShop::IAP().GetNativeProduct(*this); }

std::optional<Vendors::SubscriptionInfo> KvProduct::GetSubscriptionInfo() const try {
  const auto native = NativeProduct();
  if (!native || !native->IsOwned) return std::nullopt;
  return System<Vendors::IBilling>().GetSubscriptionInfo(Name);
} catch (const std::exception& failure) {
  LogError(Format("GetSubscriptionInfo failed with exception: {0}.", failure.what()));  // also a crash report
  return std::nullopt;
}

}  // namespace KvKit
