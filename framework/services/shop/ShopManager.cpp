#include "framework/services/shop/ShopManager.h"

#include <algorithm>
#include <utility>

#include "engine/core/Console.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvObjectSerializer.h"
#include "framework/services/shop/CreditManager.h"
#include "framework/services/shop/ShopAnalytics.h"

namespace KvKit {

using Vendors::StoreProductType;

static constexpr char ProductCountKey[] = "_KvProductCount";

static const char* HowObtained(bool isRestored) { return isRestored ? "restored" : "purchased"; }

static CreditMap CreditsWithBonus(const KvProduct& product) {
  return ShopUtils::ConcatCredits(product.CreditsToReceive, product.BonusToReceive);
}

void ShopManager::Initialize() {
  iapManager.PurchaseSucceeded.Listen(whileInitialized, [this](const auto& args) { OnPurchaseSucceeded(args); });
  iapManager.PurchaseFailed.Listen(whileInitialized, [this](const IAPProductPurchaseFailedEventArgs& failed) {
    EndPurchaseOf(failed.ProductName, {.FailureReason = failed.FailReason});
  });
  productPurchaseCount = KvObjectSerializer::LoadOrDefault<std::map<std::string, int>>(ProductCountKey);
  areCountsLoaded = true;
  LoadProductConfigurationFromExternal(LoadProductConfigs());
  iapManager.InitializeProducts(products);
}

void ShopManager::Shutdown() {
  SaveCounts();
  areCountsLoaded = false;
  products.clear();
  productPurchaseCount.clear();
  whileInitialized.StopAll();
  purchase.reset();  // its result would never come; a payment stays unfinished
}

void ShopManager::LoadProductConfigurationFromExternal(const std::vector<KvProductConfig>& configs) {
  products.clear();
  for (const KvProductConfig& config : configs)
    for (const KvProductConfigEntry& entry : config.products) LoadProduct(entry);
  if (products.empty())
    KvDebug::LogError(
        "When using the Product Manager must have at least one product configuration at Resources/KvShop.");
}

void ShopManager::LoadProduct(const KvProductConfigEntry& entry) {
  if (GetProduct(entry.Name)) return KvDebug::LogWarning("Repeated item name");
  const int count = std::max(productPurchaseCount[entry.Name], 0);  // a damaged count must not cost the product
  const auto type = EnumValue<KvProductType>(entry.productType);
  if (!type) return KvDebug::LogError("Invalid Product Type loaded");
  products.emplace_back(entry, *type, count);
}

KvProduct* ShopManager::GetProduct(std::string_view name) {
  const auto found = std::ranges::find(products, name, &KvProduct::Name);
  return found == products.end() ? nullptr : &*found;
}

std::vector<KvProduct*> ShopManager::ProductsThatAre(bool purchasable) {
  std::vector<KvProduct*> found;
  for (KvProduct& product : products)
    if (product.IsPurchasable() == purchasable) found.push_back(&product);
  return found;
}

bool ShopManager::IsProductAvailable(std::string_view name) {
  const KvProduct* product = GetProduct(name);
  return product && iapManager.IsProductAvailable(*product);
}

std::optional<Vendors::SubscriptionInfo> ShopManager::GetSubscriptionInfo(std::string_view name) {
  const KvProduct* product = GetProduct(name);
  if (product && product->Type == StoreProductType::Subscription) return product->GetSubscriptionInfo();
  KvDebug::LogError(Format("Product {0} not found as subscription.", name));
  return std::nullopt;
}

Task<IAPPurchaseCompleted> ShopManager::BuyWithIAP(const KvProduct& product) {
  if (purchase) throw PurchaseInProgressException();
  purchase = Purchase{product.Name};
  const Task<IAPPurchaseCompleted> result = purchase->Result.Task();
  iapManager.BuyProduct(product.Name);
  return result;
}

std::vector<Payment> ShopManager::UnclaimedPayments() const {
  std::vector<Payment> payments = iapManager.UnfinishedPayments();
  if (purchase) std::erase_if(payments, [&](const Payment& paid) { return paid.ProductId == purchase->ProductName; });
  return payments;
}

void ShopManager::OnPurchaseSucceeded(const IAPProductPurchasedEventArgs& purchased) {
  const auto& [name, isRestored, receipt] = purchased;
  if (KvProduct* product = GetProduct(name))
    Attempt("ShopManager", [&] { Deliver(*product, isRestored); });  // the money is taken, so the result must follow
  else
    KvDebug::LogError(
        Format("The {0} product {1} is not registered and will be skipped", HowObtained(isRestored), name));
  if (!EndPurchaseOf(name, {.Succeeded = true, .Receipt = receipt})) UnexpectedPaymentEvent();
}

void ShopManager::Deliver(KvProduct& product, bool isRestored) {
  if (isRestored && product.Type != StoreProductType::Consumable && product.AlreadyBought())
    return KvDebug::LogWarning(Format("Ignoring product {0} restoration because it was already processed {1} times",
                                      product.Name, product.PurchaseCount));
  creditsManager.AddCredits(isRestored ? product.CreditsToReceive : CreditsWithBonus(product), product.Name);
  CountPurchase(product);
  creditsManager.ForcePersist();
  KvDebug::Log(Format("Product {0} {1} successfully.", product.Name, HowObtained(isRestored)));
  IAPFinishedEvent(product);
}

// Returns whether this product was being bought. The slot is free before the result is out.
bool ShopManager::EndPurchaseOf(std::string_view productName, IAPPurchaseCompleted result) {
  if (!purchase || purchase->ProductName != productName) return false;
  std::exchange(purchase, std::nullopt)->Result.Complete(std::move(result));
  return true;
}

bool ShopManager::BuyWithCredits(KvProduct& product, const KvProductPrice& price) {
  if (!product.PaymentExists(price)) throw std::invalid_argument("[KvProduct]: Such payment do not exist.");
  const PurchaseAttemptedEventType outcome = PayWithCredits(product, product.GetPaymentMethod(price));
  PurchaseAttemptedEvent(product, outcome);
  if (outcome != PurchaseAttemptedEventType::Success) return false;
  CountPurchase(product);
  return true;
}

PurchaseAttemptedEventType ShopManager::PayWithCredits(const KvProduct& product, const CreditMap& price) {
  using enum PurchaseAttemptedEventType;
  if (!creditsManager.PlayerHasCredits(price)) {
    const std::string transactionId = KvAnalytics::GenerateUniqueString();
    for (const auto& [credit, amount] : price)
      ShopAnalytics::LogNoCurrency(transactionId, credit, creditsManager.GetCreditValue(credit), amount, product.Name);
    return NotEnoughCurrency;
  }
  if (!product.IsPurchasable()) return NotPurchasable;
  creditsManager.ExchangeCredits(price, CreditsWithBonus(product), product.Name);
  return Success;
}

Task<> ShopManager::RestorePurchases() {
  if (!co_await iapManager.RestorePurchases()) throw std::runtime_error("Restore failed");
}

void ShopManager::CountPurchase(KvProduct& product) {
  product.IncrementCounter();
  productPurchaseCount[product.Name] = product.PurchaseCount;
  SaveCounts();
}

// The app can pause or quit before this module has started, and an empty map would then replace the saved counts.
void ShopManager::SaveCounts() const {
  if (areCountsLoaded) KvObjectSerializer::SerializeAndSave(ProductCountKey, productPurchaseCount);
}

}  // namespace KvKit
