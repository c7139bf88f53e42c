#include "framework/services/shop/EngineIAPManager.h"

#include <utility>

#include "engine/core/Console.h"
#include "engine/core/Waits.h"
#include "engine/data/Text.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/shop/CreditManager.h"
#include "framework/services/shop/KvShop.h"
#include "framework/services/shop/ShopAnalytics.h"
#include "framework/services/shop/ShopManager.h"

namespace KvKit {

using Vendors::StoreProduct;
using Vendors::StoreProductType;
using enum PurchaseFailureReason;

namespace {

constexpr char UNAVAILABLE_PRICE_STRING[] = "Unavailable";
constexpr int INITIALIZE_PRODUCT_TIMEOUT_MS = 5000;
constexpr double PurchaseLockSeconds = 60;

std::string AppStoreName() {
  switch (BuildConfig::Get().store) {
    case StoreName::Google:
      return "GooglePlay";
    case StoreName::Apple:
      return "AppleAppStore";
    case StoreName::Amazon:
      return "AmazonApps";
  }
  return {};
}

void LogPurchase(const StoreProduct& product, const std::string& transactionId, bool isRestored) {
  ShopAnalytics::LogIapPurchase(product.Id, product.CurrencyCode, transactionId, NumberText(product.Price), isRestored);
  auto& analytics = KvAnalytics::Instance();
  analytics.LogPurchase(product.Id, static_cast<float>(product.Price), product.CurrencyCode);
  analytics.LogPurchase(true, product, transactionId, isRestored);
  if (!isRestored) analytics.IncrementUserProperty("cumulative_purchases", 1);
}

}  // namespace

EngineIAPManager::EngineIAPManager(Vendors::IBilling& appStore) : billing(appStore) {
  billing.Paid.Listen(*this, [this](const Payment& payment) { ProcessPurchase(payment); });
  billing.Failed.Listen(*this, [this](const std::string& name, PurchaseFailureReason reason) { Abort(name, reason); });
}

void EngineIAPManager::InitializeProducts(const std::deque<KvProduct>& products) {
  initializeProductStartTime = System<Clock>().RealTime();
  if (isConnected || connecting.IsRunning()) return;
  KvDebug::Log("Initializing products");
  std::vector<Vendors::ProductDefinition> definitions;
  for (const KvProduct& product : products) {
    if (product.StoreId.empty()) continue;
    definitions.push_back({.Id = product.Name, .StoreId = product.StoreId, .Type = product.Type});
    KvDebug::Log(Format("Registering product {0} with store id {1} and productId {0}", product.Name, product.StoreId));
  }
  connecting = Connect(std::move(definitions));
}

Task<> EngineIAPManager::Connect(std::vector<Vendors::ProductDefinition> definitions) {
  try {
    co_await billing.Initialize(AppStoreName(), std::move(definitions));
    isConnected = true;
    KvDebug::Log("Initialized");
  } catch (const std::exception& failure) {
    KvDebug::LogError(Format("OnInitializeFailed InitializationFailureReason: {0}", failure.what()));
  }
}

bool EngineIAPManager::TimeoutInitializing() const {
  const double milliseconds = (System<Clock>().RealTime() - initializeProductStartTime) * 1000;
  return !isConnected && milliseconds > INITIALIZE_PRODUCT_TIMEOUT_MS;
}

std::optional<StoreProduct> EngineIAPManager::FindProduct(std::string_view name) const {
  return isConnected ? billing.FindProduct(name) : std::nullopt;
}

std::string EngineIAPManager::GetProductLocalizedPrice(const KvProduct& product) const {
  KvDebug::Log("Get Product Localized Price:" + product.Name);
  const auto native = FindProduct(product.Name);
  if (!native) return UNAVAILABLE_PRICE_STRING;
  KvDebug::Log(native->PriceText);
  return native->PriceText;
}

bool EngineIAPManager::AlreadyOwnsProduct(const StoreProduct& product) const {
  if (!product.IsOwned || product.Type == StoreProductType::Consumable) return false;
  return product.Type == StoreProductType::NonConsumable || billing.GetSubscriptionInfo(product.Id).IsSubscribed;
}

void EngineIAPManager::BuyProduct(const std::string& productName) {
  if (!isConnected) return Fail(productName, PurchasingUnavailable, "Cannot buy a product before initialization");
  if (purchase) return Fail(productName, PurchasingUnavailable, "There is another purchase in progress");
  const auto product = FindProduct(productName);
  const std::string refusal = Format("Buy[{0}] FAIL. Not purchasing product, product ", productName);
  if (!product) return Fail(productName, ProductUnavailable, refusal + "not found");
  if (AlreadyOwnsProduct(*product)) return Fail(productName, DuplicateTransaction);
  if (!product->IsForSale) return Fail(productName, PurchasingUnavailable, refusal + "is not available for purchase");
  StartPurchase(*product);
}

void EngineIAPManager::StartPurchase(const StoreProduct& product) {
  purchase = Purchase{product.Id, KvAnalytics::GenerateUniqueString(), TimeOut(product.Id)};
  ShopAnalytics::LogIapRequest(product.Id, product.CurrencyCode, purchase->TransactionId, NumberText(product.Price));
  billing.StartPurchase(product.Id);
}

Task<> EngineIAPManager::TimeOut(std::string productName) {
  co_await RealSeconds(PurchaseLockSeconds);
  Abort(productName, PurchasingUnavailable, "lock purchase timeout ...");
}

// Frees the lock if this product holds it. The events come afterwards, so a listener may start the next purchase.
std::optional<EngineIAPManager::Purchase> EngineIAPManager::EndPurchaseOf(std::string_view productName) {
  if (!purchase || purchase->ProductName != productName) return std::nullopt;
  purchase->Timeout.Stop();
  return std::exchange(purchase, std::nullopt);
}

void EngineIAPManager::ProcessPurchase(const Payment& payment) {
  const std::optional<Purchase> ended = EndPurchaseOf(payment.ProductId);
  PurchaseSucceeded({.ProductName = payment.ProductId, .ProductFromRestore = !ended, .Receipt = payment.Receipt});
  if (const auto product = billing.FindProduct(payment.ProductId))
    LogPurchase(*product, ended ? ended->TransactionId : "", !ended);
}

void EngineIAPManager::Abort(std::string productName, PurchaseFailureReason reason, std::string_view message) {
  EndPurchaseOf(productName);
  Fail(productName, reason, message);
}

void EngineIAPManager::Fail(const std::string& productName, PurchaseFailureReason reason, std::string_view message) {
  PurchaseFailed({productName, reason});
  const std::string line =
      Format("Purchase of product {0} failed with reason: {1}; ErrorCode: {2}", productName, EnumName(reason), message);
  if (reason == UserCancelled || reason == PaymentDeclined)
    KvDebug::Log(line);
  else
    KvDebug::LogError(line);
}

Task<bool> EngineIAPManager::RestorePurchases() {
  if (!isConnected) {
    KvDebug::LogError("RestorePurchases FAIL. Not initialized.");
    co_return false;
  }
  if (BuildConfig::Get().store != StoreName::Apple) co_return RestoreOwnedProducts();
  // Without the lock, all that the app store reports counts as restored. The purchase's caller still needs a result.
  if (purchase) Abort(purchase->ProductName, PurchasingUnavailable, "A restoration has ended the purchase");
  co_return co_await billing.RestoreTransactions();
}

bool EngineIAPManager::RestoreOwnedProducts() {
  bool hasRestoredAny = false;
  for (KvProduct* product : KvShop::Shop().PurchasableProducts()) {
    try {
      hasRestoredAny |= Restore(*product);
    } catch (const std::exception& failure) {
      LogError(Format("RestorePurchases failed with an exception: {0}", failure.what()));  // also a crash report
    }
  }
  return hasRestoredAny;
}

bool EngineIAPManager::Restore(KvProduct& product) {
  const auto native = FindProduct(product.Name);
  if (!native) LogError(Format("No product with ID: '{0}'", product.Name));
  if (!native || product.AlreadyBought() || !AlreadyOwnsProduct(*native)) return false;
  product.IncrementCounter();
  for (const auto& [credit, amount] : product.CreditsToReceive)
    KvShop::Credits().SetCredits(credit, amount * product.PurchaseCount, "Restore Purchases");
  LogInfo(Format("Product {0} restored", product.Name));
  return true;
}

}  // namespace KvKit
