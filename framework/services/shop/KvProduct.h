#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "framework/services/shop/KvShopAssets.h"
#include "framework/services/shop/ShopUtils.h"
#include "vendors/billing/Billing.h"

namespace KvKit {

// One of a product's prices in credits. The id is its place among them.
struct KvProductPrice {
  int Id = 0;
  CreditMap Credits;
};

// Something that the shop sells, for real money or for credits. ShopManager owns the products and sells them.
class KvProduct {
 public:
  // Throws std::out_of_range for a negative count.
  KvProduct(const KvProductConfigEntry& config, KvProductType type, int purchaseCount);

  const std::string Name;
  const Vendors::StoreProductType Type;
  const bool IsIAP;
  const bool Hidden;
  const std::string StoreId;  // empty unless it is sold in the app store of this build
  const std::vector<KvProductPrice> CreditPaymentMethods;
  const CreditMap CreditsToReceive;
  const CreditMap BonusToReceive;

  int PurchaseCount;
  Event<> PropertyChanged;  // the count has changed
  void IncrementCounter();

  bool AlreadyBought() const { return PurchaseCount > 0; }
  bool AlreadyOwns() const;  // whether the player has some of every credit that it grants
  // A consumable always is, a non-consumable until it is bought or owned, a subscription unless it is active.
  bool IsPurchasable() const;

  bool PaymentExists(const KvProductPrice& price) const;
  CreditMap GetPaymentMethod(const KvProductPrice& price) const;  // this product's own price of that id, or nothing

  // What the app store says about it.
  std::string IAPPrice() const;  // "$0.99", or "Unavailable"
  std::optional<Vendors::StoreProduct> NativeProduct() const;
  std::optional<Vendors::SubscriptionInfo> GetSubscriptionInfo() const;  // empty unless the player owns it
};

inline bool IsSubscriptionActive(const Vendors::SubscriptionInfo& info) { return info.IsSubscribed && !info.IsExpired; }

}  // namespace KvKit
