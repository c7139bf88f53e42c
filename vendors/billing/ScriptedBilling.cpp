#include "vendors/billing/ScriptedBilling.h"

#include <algorithm>
#include <stdexcept>

#include "engine/assets/Assets.h"
#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "engine/data/Random.h"
#include "engine/data/Record.h"
#include "vendors/billing/PaySheet.h"

namespace Vendors {

using namespace Engine;
using enum PurchaseFailureReason;

namespace {

StoreProduct ToProduct(const ProductDefinition& definition, JsonNode entry) {
  const double price = entry["price"].Number();
  return {.Id = definition.Id,
          .Price = price,
          .CurrencyCode = "USD",
          .PriceText = Format("${0:N2}", price),
          .Title = entry[System<PlatformInfo>().Language].Text(entry["en"].Text()),
          .Type = definition.Type};
}

}  // namespace

ScriptedBilling::ScriptedBilling(std::filesystem::path paymentsFile) : file(std::move(paymentsFile)) {
  Change([this](Sqlite& payments) { unfinished = payments.Read<Payment>("select * from Payment"); });
}

ScriptedBilling& ScriptedBilling::Current() { return dynamic_cast<ScriptedBilling&>(System<IBilling>()); }

Task<> ScriptedBilling::Initialize(std::string storeName, std::vector<ProductDefinition> definitions) {
  StoreName = std::move(storeName);
  co_await NextFrame();
  co_await Until([this] { return IsReachable; });
  if (!InitializeError.empty()) throw std::runtime_error(InitializeError);
  const JsonDocument catalog(System<Assets>().ReadText("AppStore/Catalog").value_or(""));
  for (const ProductDefinition& definition : definitions)
    if (const JsonNode entry = catalog[definition.StoreId]) products[definition.Id] = ToProduct(definition, entry);
  ReportUnfinished(unfinished);
}

Task<> ScriptedBilling::ReportUnfinished(std::vector<Payment> payments) {
  co_await NextFrame();
  for (const Payment& payment : payments)
    if (IsUnfinished(&Payment::Receipt, payment.Receipt)) Paid(payment);
}

std::optional<StoreProduct> ScriptedBilling::FindProduct(std::string_view productId) const {
  const auto found = products.find(productId);
  if (found == products.end()) return std::nullopt;
  StoreProduct product = found->second;
  product.IsForSale = !NotForSale.contains(productId);
  product.IsOwned = Owned.contains(productId);
  return product;
}

SubscriptionInfo ScriptedBilling::GetSubscriptionInfo(std::string_view productId) const {
  const auto found = Subscriptions.find(productId);
  return found == Subscriptions.end() ? SubscriptionInfo() : found->second;
}

Task<> ScriptedBilling::Purchase(std::string productId) {
  const Outcome outcome = NextOutcome;
  co_await RealSeconds(OutcomeDelay);
  const auto product = FindProduct(productId);
  if (!product) co_return Failed(productId, ProductUnavailable);
  if (asking.IsRunning() || IsUnfinished(&Payment::ProductId, productId))
    co_return Failed(productId, ExistingPurchasePending);
  if (outcome == Outcome::AskPlayer) asking = AskPlayer(*product);
  if (outcome == Outcome::Pay) Report(productId, Charge(productId));
  if (outcome == Outcome::Cancel) Failed(productId, UserCancelled);
  if (outcome == Outcome::Decline) Failed(productId, PaymentDeclined);
}

// The money is taken with the tap, and the game learns of it when the sheet has gone.
Task<> ScriptedBilling::AskPlayer(StoreProduct product) {
  std::optional<Payment> payment;
  if (co_await ShowPaySheet(*this, product, [&] { payment = Charge(product.Id); }))
    Report(product.Id, payment);
  else
    Failed(product.Id, UserCancelled);
}

// Takes nothing when the payment can't be recorded.
std::optional<Payment> ScriptedBilling::Charge(const std::string& productId) {
  const Payment payment{.Receipt = Random().Guid(), .ProductId = productId};
  const bool isRecorded = Change([&](Sqlite& payments) {
    payments.Run("insert into Payment values (?, ?)", payment);
    payments.Flush();
  });
  if (!isRecorded) return std::nullopt;
  unfinished.push_back(payment);
  const auto product = FindProduct(productId);
  if (product && product->Type != StoreProductType::Consumable) Owned.insert(productId);
  if (product && product->Type == StoreProductType::Subscription) Subscriptions[productId] = {.IsSubscribed = true};
  return payment;
}

void ScriptedBilling::Report(const std::string& productId, const std::optional<Payment>& payment) {
  payment ? Paid(*payment) : Failed(productId, PaymentDeclined);
}

Task<bool> ScriptedBilling::RestoreTransactions() {
  co_await NextFrame();
  for (const std::string& productId : Owned) Paid({.ProductId = productId});
  co_return true;
}

void ScriptedBilling::Complete(std::string_view receipt) {
  if (std::erase_if(unfinished, [&](const Payment& payment) { return payment.Receipt == receipt; }) == 0) return;
  Change([&](Sqlite& payments) { payments.Run("delete from Payment where Receipt = ?", receipt); });
}

bool ScriptedBilling::IsUnfinished(std::string Payment::* member, std::string_view value) const {
  return std::ranges::find(unfinished, value, member) != unfinished.end();
}

bool ScriptedBilling::Change(const std::function<void(Sqlite&)>& change) {
  return Attempt("ScriptedBilling", [&] {
    if (!database) database.emplace(file);
    database->Run("create table if not exists Payment (Receipt primary key, ProductId)");
    change(*database);
  });
}

}  // namespace Vendors
