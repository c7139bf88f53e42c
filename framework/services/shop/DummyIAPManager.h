#pragma once

#include "engine/core/Owner.h"
#include "engine/core/Waits.h"
#include "engine/data/Random.h"
#include "framework/services/shop/IIAPManager.h"

namespace KvKit {

// Needs no app store: every purchase succeeds after two seconds.
class DummyIAPManager final : public IIAPManager, public Owner {
 public:
  void InitializeProducts(const std::deque<KvProduct>&) override {}
  bool IsInitialized() const override { return true; }
  bool TimeoutInitializing() const override { return false; }

  std::string GetProductLocalizedPrice(const KvProduct&) const override { return "Corvan$ 13.37"; }
  bool IsProductAvailable(const KvProduct&) const override { return true; }
  std::optional<Vendors::StoreProduct> GetNativeProduct(const KvProduct&) const override { return std::nullopt; }

  void BuyProduct(const std::string& productName) override { SucceedLater({Random().Guid(), productName}); }
  Task<bool> RestorePurchases() override { co_return false; }

  std::vector<Payment> UnfinishedPayments() const override { return unfinished; }
  void CompletePayment(std::string_view receipt) override {
    std::erase_if(unfinished, [&](const Payment& payment) { return payment.Receipt == receipt; });
  }

 private:
  Task<> SucceedLater(Payment payment) {
    co_await RealSeconds(2);
    unfinished.push_back(payment);
    PurchaseSucceeded({.ProductName = payment.ProductId, .Receipt = payment.Receipt});
  }

  std::vector<Payment> unfinished;
};

}  // namespace KvKit
