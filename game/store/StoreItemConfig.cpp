#include "game/store/StoreItemConfig.h"

#include <algorithm>

namespace Gavelon {

void ConditionRuleConfig::Init(JsonNode node) {
  property = node["property"].Text();
  value = node["value"].Int();
  condition = node["condition"].Text();
}

bool ConditionRuleConfig::Check(int inputValue) const {
  if (condition == "above") return inputValue >= value;
  if (condition == "below") return inputValue <= value;
  return false;
}

static std::optional<ConditionRuleConfig> ReadRule(JsonNode node) {
  std::optional<ConditionRuleConfig> rule;
  if (node) rule.emplace().Init(node);
  return rule;
}

// A date without a time zone is local time.
static DateTime ReadEndDate(JsonNode node) {
  const std::string text = node.Text();
  if (text.empty()) return DateTime::Maximum().WithKind(DateTimeKind::Utc);
  const std::optional<DateTime> date = DateTime::Parse(text);
  if (!date) node.Refuse("a date");
  return date->ToUtc();
}

void StoreItemConfig::Init(JsonNode node) {
  Id = node["id"].Text();
  Price = node["price"].Int();
  Type = node["type"].Text();
  EndDate = ReadEndDate(node["endDate"]);
  PriceType = node["priceType"].Text();
  Asset = node["asset"].Text();
  Active = node["active"].Bool();
  TitleKey = node["titleKey"].Text();
  DescriptionKey = node["descriptionKey"].Text();
  OrderPriority = node["orderPriority"].Int();
  for (JsonNode day : node["recurrenceWeekDays"].Items()) RecurrenceWeekDays.insert(day.Int());
  Rewards = RecordsOf<RewardConfig>(node["rewards"]);
  AvailableTimeHours = node["availableTimeHours"].Int();
  ConditionActivate = ReadRule(node["activate"]);
  ConditionDeactivate = ReadRule(node["deactivate"]);
  Tag = node["tag"].Text();
  PurchaseDailyTimes = node["purchaseDailyTimes"].Int();
  Discount = static_cast<float>(node["discount"].Number());
}

void StoreRepository::ReadSection(JsonNode section) {
  EntityRepository::ReadSection(section);
  if (!section) return;  // the offers stay as they are
  offered.clear();
  for (JsonNode node : section.Items()) offered.insert(node["id"].Text());
}

const StoreItemConfig* StoreRepository::FindOffer(std::string_view id) const {
  return offered.contains(id) ? FindConfig(id) : nullptr;
}

std::vector<const StoreItemConfig*> StoreRepository::GetAllConfigs() const {
  std::vector<const StoreItemConfig*> offers;
  for (const StoreItemConfig& offer : EntityRepository::GetAllConfigs())
    if (offered.contains(offer.Id)) offers.push_back(&offer);
  std::ranges::stable_sort(offers, {}, &StoreItemConfig::OrderPriority);
  return offers;
}

}  // namespace Gavelon
