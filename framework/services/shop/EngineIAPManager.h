#pragma once

#include "engine/core/Owner.h"
#include "framework/services/shop/IIAPManager.h"

namespace KvKit {

// Purchases through the device's app store, one at a time.
//
// A purchase holds a lock until the app store reports on its product. After 60 s it fails; a payment that comes later,
// or for another product, is reported as a restoration and leaves the lock alone.
class EngineIAPManager final : public IIAPManager, public Owner {
 public:
  explicit EngineIAPManager(Vendors::IBilling& appStore);

  void InitializeProducts(const std::deque<KvProduct>& products) override;
  bool IsInitialized() const override { return isConnected; }
  bool TimeoutInitializing() const override;

  std::string GetProductLocalizedPrice(const KvProduct& product) const override;
  bool IsProductAvailable(const KvProduct& product) const override { return FindProduct(product.Name).has_value(); }
  std::optional<Vendors::StoreProduct> GetNativeProduct(const KvProduct& product) const override {
    return FindProduct(product.Name);
  }

  void BuyProduct(const std::string& productName) override;
  Task<bool> RestorePurchases() override;

  std::vector<Payment> UnfinishedPayments() const override { return billing.UnfinishedPayments(); }
  void CompletePayment(std::string_view receipt) override { billing.Complete(receipt); }

 private:
  struct Purchase {
    std::string ProductName;
    std::string TransactionId;  // for the analytics
    Task<> Timeout;
  };

  Task<> Connect(std::vector<Vendors::ProductDefinition> definitions);
  std::optional<Vendors::StoreProduct> FindProduct(std::string_view name) const;
  bool AlreadyOwnsProduct(const Vendors::StoreProduct& product) const;

  void StartPurchase(const Vendors::StoreProduct& product);
  Task<> TimeOut(std::string productName);
  std::optional<Purchase> EndPurchaseOf(std::string_view productName);
  void ProcessPurchase(const Payment& payment);
  void Abort(std::string productName, PurchaseFailureReason reason, std::string_view message = "unknown");
  void Fail(const std::string& productName, PurchaseFailureReason reason, std::string_view message = "unknown");

  bool RestoreOwnedProducts();
  bool Restore(KvProduct& product);

  Vendors::IBilling& billing;
  bool isConnected = false;
  double initializeProductStartTime = 0;
  Task<> connecting;
  std::optional<Purchase> purchase;  // the lock
};

}  // namespace KvKit
