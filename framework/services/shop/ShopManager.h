#pragma once

#include <deque>
#include <map>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/services/shop/IIAPManager.h"
#include "framework/services/shop/KvProduct.h"

namespace KvKit {

class CreditManager;

// The result of a purchase for real money.
struct IAPPurchaseCompleted {
  bool Succeeded = false;
  PurchaseFailureReason FailureReason = PurchaseFailureReason::Unknown;
  std::string Receipt;
};

class PurchaseInProgressException : public std::logic_error {
 public:
  PurchaseInProgressException() : std::logic_error("Cannot buy a product with an ongoing purchase") {}
};

enum class PurchaseAttemptedEventType { Success, NotPurchasable, NotEnoughCurrency };

// Sells the products of assets/KvShop/, grants their credits, and counts how often each was bought.
//
//   const IAPPurchaseCompleted purchase = co_await shop.BuyWithIAP(*shop.GetProduct("gems1"));
//   if (purchase.Succeeded && Remember(purchase.Receipt)) KvShop::IAP().CompletePayment(purchase.Receipt);
//
// As a module it holds the app's start until the app store is ready, for 5 s at most. A slower one still works later.
class ShopManager final : public IKvAppComponent, public Owner {
 public:
  ShopManager(IIAPManager& iap, CreditManager& credits) : iapManager(iap), creditsManager(credits) {}

  // Products stay valid until the app shuts down, or others are loaded.
  const std::deque<KvProduct>& Products() const { return products; }
  std::vector<KvProduct*> PurchasableProducts() { return ProductsThatAre(true); }
  std::vector<KvProduct*> UnpurchasableProducts() { return ProductsThatAre(false); }
  KvProduct* GetProduct(std::string_view name);  // null when there is none
  bool IsProductAvailable(std::string_view name);
  std::optional<Vendors::SubscriptionInfo> GetSubscriptionInfo(std::string_view name);
  // Replaces the products of the assets.
  void LoadProductConfigurationFromExternal(const std::vector<KvProductConfig>& configs);

  bool IsInitialized() const { return iapManager.IsInitialized(); }

  bool IsBuying() const { return purchase.has_value(); }
  // Ends within a minute. Throws PurchaseInProgressException while another one runs.
  Task<IAPPurchaseCompleted> BuyWithIAP(const KvProduct& product);
  // Throws std::invalid_argument for a price that the product doesn't have.
  bool BuyWithCredits(KvProduct& product, const KvProductPrice& price);
  // Fails with "Restore failed".
  Task<> RestorePurchases();

  // The unfinished payments, without those for the product that is being bought: the app store can list a payment
  // before it reports it, and that one belongs to the caller of BuyWithIAP.
  std::vector<Payment> UnclaimedPayments() const;

  // The app store has reported a success that no BuyWithIAP waits for: look at the unclaimed payments.
  Event<> UnexpectedPaymentEvent;
  Event<const KvProduct&> IAPFinishedEvent;  // the credits of a product of the app store have been granted
  Event<const KvProduct&, PurchaseAttemptedEventType> PurchaseAttemptedEvent;  // by BuyWithCredits

  void Initialize() override;
  void Shutdown() override;
  void NotifyAppPause() override { SaveCounts(); }
  void ForcePersist() override { SaveCounts(); }
  bool Initialized() const override { return iapManager.IsInitialized() || iapManager.TimeoutInitializing(); }

 private:
  struct Purchase {
    std::string ProductName;
    Completion<IAPPurchaseCompleted> Result = {};
  };

  void LoadProduct(const KvProductConfigEntry& entry);
  std::vector<KvProduct*> ProductsThatAre(bool purchasable);

  void OnPurchaseSucceeded(const IAPProductPurchasedEventArgs& purchased);
  void Deliver(KvProduct& product, bool isRestored);
  bool EndPurchaseOf(std::string_view productName, IAPPurchaseCompleted result);
  PurchaseAttemptedEventType PayWithCredits(const KvProduct& product, const CreditMap& price);

  void CountPurchase(KvProduct& product);
  void SaveCounts() const;

  IIAPManager& iapManager;
  CreditManager& creditsManager;
  std::deque<KvProduct> products;
  std::map<std::string, int> productPurchaseCount;  // also of products that no longer exist
  bool areCountsLoaded = false;
  std::optional<Purchase> purchase;
  TaskGroup whileInitialized;
};

}  // namespace KvKit
