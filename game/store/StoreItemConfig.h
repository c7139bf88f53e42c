#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "game/core/config/EntityRepository.h"
#include "game/core/config/RewardConfig.h"
#include "game/core/constants/ContentConstants.h"

namespace Gavelon {

// When an offer is listed: while the player's `property` is "above" or "below" the value, itself included.
struct ConditionRuleConfig {
  std::string property;
  int value = 0;
  std::string condition;

  void Init(JsonNode node);
  bool Check(int inputValue) const;
};

// One offer of the store.
struct StoreItemConfig {
  std::string Id;
  int Price = 0;          // in the currency that PriceType names
  std::string IapPrice;   // the app store's price; empty until that store has been queried
  std::string Type;       // one of StoreTypes
  DateTime EndDate;       // UTC
  std::string PriceType;  // one of StorePriceTypes
  std::string Asset;
  bool Active = false;
  std::string TitleKey;
  std::string DescriptionKey;
  int OrderPriority = 0;             // lowest first
  std::set<int> RecurrenceWeekDays;  // from 0, Sunday; none: every day
  std::vector<RewardConfig> Rewards;
  int AvailableTimeHours = 0;  // from when this device first listed it; 0: no limit
  std::optional<ConditionRuleConfig> ConditionActivate;
  std::optional<ConditionRuleConfig> ConditionDeactivate;
  std::string Tag;
  int PurchaseDailyTimes = 0;  // 0: no limit
  float Discount = 0;
  bool IsNewProduct = false;

  void Init(JsonNode node);
  bool IsBundle() const { return Type == StoreTypes::BUNDLE || Type == StoreTypes::CHAR_BUNDLE; }
};

// An offer that the newest configuration has dropped is withdrawn: the server refuses it. FindConfig still has its
// record, for payments under way.
class StoreRepository : public EntityRepository<StoreItemConfig> {
 public:
  void ReadSection(JsonNode section);

  std::vector<const StoreItemConfig*> GetAllConfigs() const;    // by priority, without those that are withdrawn
  const StoreItemConfig* FindOffer(std::string_view id) const;  // null for one that is withdrawn

 private:
  std::set<std::string, std::less<>> offered;
};

}  // namespace Gavelon
