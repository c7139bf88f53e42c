#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <optional>
#include <set>

#include "engine/core/Owner.h"
#include "engine/data/Sqlite.h"
#include "vendors/billing/Billing.h"

namespace Vendors {

// A stand-in for an app store, which takes no money. Its products and prices are in assets/AppStore/Catalog.json, and
// its unfinished payments in a database. It shows the pay sheet, unless a test scripts the outcome.
//
//   billing.NextOutcome = ScriptedBilling::Outcome::Pay;
//   billing.OutcomeDelay = 70;                             // the payment comes late
//   billing.PayUnasked("gems1");
class ScriptedBilling final : public IBilling, public Engine::Owner {
 public:
  enum class Outcome { AskPlayer, Pay, Cancel, Decline, NoResponse };

  explicit ScriptedBilling(std::filesystem::path paymentsFile);
  // The one that ProvideStandIns has given to the running game.
  static ScriptedBilling& Current();

  // The script. It lasts until the game ends.
  Outcome NextOutcome = Outcome::AskPlayer;
  double OutcomeDelay = 0;  // seconds
  bool IsReachable = true;  // Initialize waits while this is false
  std::string InitializeError;
  std::set<std::string, std::less<>> Owned;
  std::set<std::string, std::less<>> NotForSale;
  std::map<std::string, SubscriptionInfo, std::less<>> Subscriptions;
  // Takes a payment that no purchase has asked for, and reports it at once.
  void PayUnasked(const std::string& productId) { Report(productId, Charge(productId)); }

  std::string StoreName;  // as the game has named it

  Engine::Task<> Initialize(std::string storeName, std::vector<ProductDefinition> definitions) override;
  std::optional<StoreProduct> FindProduct(std::string_view productId) const override;
  SubscriptionInfo GetSubscriptionInfo(std::string_view productId) const override;
  void StartPurchase(const std::string& productId) override { Purchase(productId); }
  Engine::Task<bool> RestoreTransactions() override;
  std::vector<Payment> UnfinishedPayments() const override { return unfinished; }
  void Complete(std::string_view receipt) override;

 private:
  Engine::Task<> Purchase(std::string productId);
  Engine::Task<> AskPlayer(StoreProduct product);
  Engine::Task<> ReportUnfinished(std::vector<Payment> payments);
  std::optional<Payment> Charge(const std::string& productId);
  void Report(const std::string& productId, const std::optional<Payment>& payment);
  bool IsUnfinished(std::string Payment::* member, std::string_view value) const;
  // Logs a failure, and returns false.
  bool Change(const std::function<void(Engine::Sqlite& payments)>& change);

  std::filesystem::path file;
  std::optional<Engine::Sqlite> database;
  std::vector<Payment> unfinished;
  std::map<std::string, StoreProduct, std::less<>> products;
  Engine::Task<> asking;
};

}  // namespace Vendors
