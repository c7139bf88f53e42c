#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/services/shop/KvShopAssets.h"
#include "framework/services/shop/ShopUtils.h"

namespace KvKit {

// The balances of the shop's credits: named amounts that live on the device. The game's coins and gems are not
// credits; the server keeps those.
//
//   credits.AddCredits("tickets", 5, "DailyGift");           // the last argument is the source, for the analytics
//   if (credits.ExchangeCredits({{"tickets", 3}}, {{"stars", 1}}, "Booth")) ...
//
// - The assets say which credits exist. A saved balance wins over the remote "DefaultCredits", and that over the asset.
// - Changes are saved together 10 s after the first one, and when the app pauses, loses the focus or ends.
// - An unknown credit, and an amount that isn't above 0, throw std::out_of_range. Subtracting more than the balance
//   throws std::logic_error. The pairs of a map that come before the invalid one stay applied.
class CreditManager final : public IKvAppComponent, public Owner {
 public:
  using LoadConfigs = std::function<std::vector<KvCreditConfig>()>;
  explicit CreditManager(LoadConfigs load = LoadCreditConfigs) : getCreditConfigFunction(std::move(load)) {}

  std::vector<std::string> CreditKeys() const;
  double GetCreditValue(const std::string& creditName) const;
  bool PlayerHasCredits(const CreditMap& credits) const;

  void AddCredits(const std::string& creditName, double value, const std::string& placement);
  void AddCredits(const CreditMap& credits, const std::string& placement);
  void SubtractCredits(const std::string& creditName, double value, const std::string& placement);
  void SubtractCredits(const CreditMap& credits, const std::string& placement);
  // Also takes a name that is no credit, which lasts until the next start.
  void SetCredits(const std::string& creditName, double value, const std::string& placement);
  // Returns false, and changes nothing, when the player can't pay.
  bool ExchangeCredits(const CreditMap& toSpend, const CreditMap& toReceive, const std::string& source);

  Event<const std::string&> CreditChangedEvent;  // with the credit's name

  bool HasDirtyData() const { return saving.IsRunning(); }

  // For developer tools. The first two both set every credit back to its default.
  void LoadDefaultConfigs();
  void LoadDefaultCreditValue(const std::string& creditName);
  void LoadAndWriteDatabaseValues();

  void Initialize() override;
  void Shutdown() override;
  void NotifyAppPause() override { SaveIfDirty(); }
  void NotifyLostFocus() override { SaveIfDirty(); }
  void ForcePersist() override;
  bool Initialized() const override { return initialized; }

 private:
  struct Transaction;
  using Stored = std::vector<CreditMap::value_type>;

  void LoadLocalDefaults();
  void LoadRemoteDefaults();
  void Append(const Stored& balances);

  void Add(const CreditMap& credits, const Transaction& transaction);
  void Subtract(const CreditMap& credits, const Transaction& transaction);
  void Validate(const std::string& creditName, double value, std::string_view operation) const;
  void Change(const std::string& creditName, double delta, const Transaction& transaction);

  void MarkDirty();
  Task<> SaveLater();
  void SaveIfDirty();

  LoadConfigs getCreditConfigFunction;
  std::set<std::string> validCreditNames;
  CreditMap playerCredits;
  bool initialized = false;
  Task<> saving;
};

}  // namespace KvKit
