#pragma once

#include <boost/describe/class.hpp>
#include <boost/describe/enum.hpp>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "vendors/billing/StoreProduct.h"

namespace Vendors {

// A product that the game registers with the app store.
struct ProductDefinition {
  std::string Id;       // the game's name for it, which all other calls use
  std::string StoreId;  // its id in the app store's catalogue
  StoreProductType Type = StoreProductType::Consumable;
};

// Money that the app store has taken for one product.
struct Payment {
  std::string Receipt;  // identifies the payment; never log it
  std::string ProductId;
};
BOOST_DESCRIBE_STRUCT(Payment, (), (Receipt, ProductId))

struct SubscriptionInfo {
  bool IsSubscribed = false;
  bool IsExpired = false;
};

enum class PurchaseFailureReason {
  PurchasingUnavailable,
  ExistingPurchasePending,
  ProductUnavailable,
  UserCancelled,
  PaymentDeclined,
  DuplicateTransaction,
  Unknown,
};
BOOST_DESCRIBE_ENUM(PurchaseFailureReason, PurchasingUnavailable, ExistingPurchasePending, ProductUnavailable,
                    UserCancelled, PaymentDeclined, DuplicateTransaction, Unknown)

// The in-app billing of the device's app store.
//
// - StartPurchase is followed by Paid or Failed: in a later frame, perhaps minutes later, perhaps never.
// - Paid can also come without a purchase: for one that a parent has approved, or one of an earlier run.
// - A payment is unfinished until the game calls Complete. Until then the app store keeps it, reports it again after
//   every Initialize, and doesn't sell that product again. Complete a payment only when its goods can't be lost.
class IBilling {
 public:
  static constexpr bool IsSystem = true;

  virtual ~IBilling() = default;

  // Connects to the named app store. The task fails with the reason, and may never finish.
  virtual Engine::Task<> Initialize(std::string storeName, std::vector<ProductDefinition> products) = 0;

  // Empty unless the product is registered and the app store knows it.
  virtual std::optional<StoreProduct> FindProduct(std::string_view productId) const = 0;
  virtual SubscriptionInfo GetSubscriptionInfo(std::string_view productId) const = 0;

  virtual void StartPurchase(const std::string& productId) = 0;
  // Raises Paid for every product that the player owns, and returns whether that has worked. No money is taken.
  virtual Engine::Task<bool> RestoreTransactions() = 0;

  // Both work without a connection. Completing a payment twice is harmless.
  virtual std::vector<Payment> UnfinishedPayments() const = 0;
  virtual void Complete(std::string_view receipt) = 0;

  Engine::Event<const Payment&> Paid;
  Engine::Event<const std::string&, PurchaseFailureReason> Failed;  // with the product's id
};

}  // namespace Vendors
