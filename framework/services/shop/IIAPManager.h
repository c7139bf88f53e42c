#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Task.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/services/shop/KvProduct.h"
#include "vendors/billing/Billing.h"

namespace KvKit {

using Vendors::Payment;
using Vendors::PurchaseFailureReason;

struct IAPProductPurchasedEventArgs {
  std::string ProductName;
  bool ProductFromRestore = false;  // no purchase of this product was in progress
  std::string Receipt;
};

struct IAPProductPurchaseFailedEventArgs {
  std::string ProductName;
  PurchaseFailureReason FailReason = PurchaseFailureReason::Unknown;
};

// The shop's purchases for real money. Buy through ShopManager, which turns the two events into a result.
//
// The manager never completes a payment by itself: the code that delivers the goods does, once they can't be lost.
class IIAPManager : public IKvAppComponent {
 public:
  Event<const IAPProductPurchasedEventArgs&> PurchaseSucceeded;
  Event<const IAPProductPurchaseFailedEventArgs&> PurchaseFailed;

  // Registers the products that have a store id, and connects to the app store.
  virtual void InitializeProducts(const std::deque<KvProduct>& products) = 0;
  virtual bool IsInitialized() const = 0;
  virtual bool TimeoutInitializing() const = 0;  // the app store takes too long to wait for it

  virtual std::string GetProductLocalizedPrice(const KvProduct& product) const = 0;
  virtual bool IsProductAvailable(const KvProduct& product) const = 0;
  virtual std::optional<Vendors::StoreProduct> GetNativeProduct(const KvProduct& product) const = 0;

  // Always leads to one of the events for this product; a refusal does so before the call returns.
  virtual void BuyProduct(const std::string& productName) = 0;
  virtual Task<bool> RestorePurchases() = 0;

  // See Vendors::IBilling.
  virtual std::vector<Payment> UnfinishedPayments() const = 0;
  virtual void CompletePayment(std::string_view receipt) = 0;
};

struct IAPManagerFactory {
  // The dummy in the editor and in a build with `dummyIap`; otherwise the app store.
  static std::unique_ptr<IIAPManager> Create();
};

}  // namespace KvKit
