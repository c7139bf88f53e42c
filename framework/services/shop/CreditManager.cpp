#include "framework/services/shop/CreditManager.h"

#include <algorithm>
#include <stdexcept>
#include <utility>

#include "engine/core/Waits.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/persistence/KvObjectSerializer.h"
#include "framework/services/remoteconfig/IRemoteConfig.h"
#include "framework/services/shop/ShopAnalytics.h"

namespace KvKit {

static constexpr char PERSISTENT_CREDITS_KEY[] = "_KvCreditManager";
static constexpr char REMOTE_CONFIG_CREDITS_KEY[] = "DefaultCredits";
static constexpr double PERSIST_DELAY_IN_SECONDS = 10;

// The changes of one call share an id in the analytics.
struct CreditManager::Transaction {
  std::string Source;
  std::string Id = KvAnalytics::GenerateUniqueString();
};

void CreditManager::Initialize() {
  LoadLocalDefaults();
  LoadRemoteDefaults();
  LoadAndWriteDatabaseValues();
  initialized = true;
}

void CreditManager::Shutdown() {
  ForcePersist();
  playerCredits.clear();
  initialized = false;
}

void CreditManager::LoadLocalDefaults() {
  for (const KvCreditConfig& config : getCreditConfigFunction()) {
    for (const KvSerialCredit& credit : config.credits) {
      validCreditNames.insert(credit.Name);
      playerCredits[credit.Name] = credit.Value;
    }
  }
  if (playerCredits.empty())
    KvDebug::LogError("When using the Credit Manager must have at least one credit configuration at Resources/KvShop.");
}

void CreditManager::LoadRemoteDefaults() {
  const std::string defaults = KvApp::RemoteConfig().GetValue(REMOTE_CONFIG_CREDITS_KEY);
  if (defaults.empty() || defaults == R"("")") return;
  try {
    Append(FromJson<Stored>(std::string_view(defaults)));
  } catch (const JsonError& error) {
    KvDebug::LogError(Format("The remote value {0} can't be read: {1}", REMOTE_CONFIG_CREDITS_KEY, error.what()));
  }
}

void CreditManager::LoadAndWriteDatabaseValues() {
  Append(KvObjectSerializer::LoadOrDefault<Stored>(PERSISTENT_CREDITS_KEY));
}

void CreditManager::Append(const Stored& balances) {
  for (const auto& [name, value] : balances)
    if (validCreditNames.contains(name)) playerCredits[name] = value;
  KvDebug::Log(ToJson(balances));
}

void CreditManager::LoadDefaultConfigs() {
  playerCredits.clear();
  LoadDefaultCreditValue({});
}

void CreditManager::LoadDefaultCreditValue(const std::string& creditName) {
  playerCredits.erase(creditName);
  LoadLocalDefaults();
  LoadRemoteDefaults();
  MarkDirty();
}

std::vector<std::string> CreditManager::CreditKeys() const {
  std::vector<std::string> names;
  for (const auto& [name, balance] : playerCredits) names.push_back(name);
  return names;
}

double CreditManager::GetCreditValue(const std::string& creditName) const {
  if (const double* balance = playerCredits.Find(creditName)) return *balance;
  throw std::out_of_range("There is no credit " + creditName);
}

bool CreditManager::PlayerHasCredits(const CreditMap& credits) const {
  return std::ranges::none_of(credits, [this](auto& credit) { return credit.second > GetCreditValue(credit.first); });
}

void CreditManager::AddCredits(const std::string& creditName, double value, const std::string& placement) {
  AddCredits({{creditName, value}}, placement);
}

void CreditManager::AddCredits(const CreditMap& credits, const std::string& placement) {
  Add(credits, {placement});
  MarkDirty();
}

void CreditManager::SubtractCredits(const std::string& creditName, double value, const std::string& placement) {
  SubtractCredits({{creditName, value}}, placement);
}

void CreditManager::SubtractCredits(const CreditMap& credits, const std::string& placement) {
  Subtract(credits, {placement});
  MarkDirty();
}

void CreditManager::SetCredits(const std::string& creditName, double value, const std::string& placement) {
  if (value < 0) throw std::out_of_range("value");
  const double current = std::exchange(playerCredits[creditName], value);
  MarkDirty();
  ShopAnalytics::LogVirtualTransaction(KvAnalytics::GenerateUniqueString(), creditName, current, value - current,
                                       placement);
  CreditChangedEvent(creditName);
}

bool CreditManager::ExchangeCredits(const CreditMap& toSpend, const CreditMap& toReceive, const std::string& source) {
  if (!PlayerHasCredits(toSpend)) {
    KvDebug::Log("Not enough credit to perform transaction. ");
    return false;
  }
  const Transaction transaction{source};
  Add(toReceive, transaction);
  Subtract(toSpend, transaction);
  MarkDirty();
  return true;
}

void CreditManager::Add(const CreditMap& credits, const Transaction& transaction) {
  for (const auto& [name, value] : credits) {
    Validate(name, value, "added");
    Change(name, value, transaction);
  }
}

void CreditManager::Subtract(const CreditMap& credits, const Transaction& transaction) {
  for (const auto& [name, value] : credits) {
    Validate(name, value, "subtracted");
    if (GetCreditValue(name) < value) throw std::logic_error("negative result");
    Change(name, -value, transaction);
  }
}

void CreditManager::Validate(const std::string& creditName, double value, std::string_view operation) const {
  if (!playerCredits.contains(creditName))
    KvDebug::LogError(Format("[KvCreditManager] : invalid credit being {0} ({1})", operation, creditName));
  if (value <= 0) throw std::out_of_range("value");
}

void CreditManager::Change(const std::string& creditName, double delta, const Transaction& transaction) {
  const double current = GetCreditValue(creditName);
  playerCredits[creditName] = current + delta;
  ShopAnalytics::LogVirtualTransaction(transaction.Id, creditName, current, delta, transaction.Source);
  CreditChangedEvent(creditName);
}

void CreditManager::MarkDirty() {
  if (!HasDirtyData()) saving = SaveLater();
}

Task<> CreditManager::SaveLater() {
  co_await RealSeconds(PERSIST_DELAY_IN_SECONDS);
  ForcePersist();
}

void CreditManager::SaveIfDirty() {
  if (HasDirtyData()) ForcePersist();
}

void CreditManager::ForcePersist() {
  if (!initialized) return;
  KvObjectSerializer::SerializeAndSave(PERSISTENT_CREDITS_KEY, playerCredits);
  KvDebug::Log("Saving credits");
  saving.Stop();
}

}  // namespace KvKit
