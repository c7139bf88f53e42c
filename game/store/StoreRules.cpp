#include "game/store/StoreRules.h"

#include <algorithm>
#include <limits>

#include "framework/core/logging/KvDebug.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"

namespace Gavelon {

namespace {

bool IsOnWeekday(const StoreItemConfig& offer, DateTime now) {
  return offer.RecurrenceWeekDays.empty() || offer.RecurrenceWeekDays.contains(now.ToLocal().DayOfWeek());
}

bool IsRankRule(const std::optional<ConditionRuleConfig>& rule) {
  return rule && rule->property == CurrencyAmounts::RankString;
}

bool FitsRank(const StoreItemConfig& offer, std::optional<int> rank) {
  const bool needsActivation = IsRankRule(offer.ConditionActivate);
  const bool mayDeactivate = IsRankRule(offer.ConditionDeactivate);
  if (!rank) return !needsActivation && !mayDeactivate;
  const char* rule = nullptr;
  if (needsActivation && !offer.ConditionActivate->Check(*rank))
    rule = "activate";
  else if (mayDeactivate && offer.ConditionDeactivate->Check(*rank))
    rule = "deactivate";
  if (rule) KvDebug::Log(Format("[StoreModel] ProductId={0} deactivated by {1} condition.", offer.Id, rule));
  return !rule;
}

DateTime EndOf(const StoreItemConfig& offer, DateTime now, StoreDao& rows) {
  if (offer.AvailableTimeHours <= 0) return offer.EndDate;
  const DateTime firstListed = rows.GetProductStoreTimer(offer.Id, now).CreateDateTimeUtc.WithKind(DateTimeKind::Utc);
  const DateTime windowEnd = firstListed + TimeSpan::FromHours(offer.AvailableTimeHours);
  if (windowEnd < now)
    KvDebug::Log(Format("[StoreModel] ProductId={0} is out of date. CreateDateTimeUtc={1} AvailableTimeHours={2}",
                        offer.Id, firstListed, offer.AvailableTimeHours));
  return std::min(windowEnd, offer.EndDate);
}

// An offer that the player has seen becomes new again when its end moves to another day.
bool IsNew(const StoreItemConfig& offer, const StoreDao& rows) {
  if (!offer.IsBundle() && offer.Type != StoreTypes::DAILY) return false;
  const auto view = rows.GetProductView(offer.Id);
  return !view || view->EndDate.Date() != offer.EndDate.Date();
}

// A row from the future still counts, so setting the clock back brings no further purchases.
int PurchasesToday(const StoreItemConfig& offer, DateTime now, const StoreDao& rows) {
  const auto row = rows.GetProductDailyCount(offer.Id);
  return row && row->LastPurchaseDateUtc >= now.Date() ? row->PurchaseCount : 0;
}

}  // namespace

std::vector<StoreItemConfig> ListOffers(const StoreRepository& offers, std::optional<int> rank, DateTime now,
                                        StoreDao& rows) {
  std::vector<StoreItemConfig> listed;
  for (const StoreItemConfig* offer : offers.GetAllConfigs()) {
    if (!offer->Active || !IsOnWeekday(*offer, now) || !FitsRank(*offer, rank)) continue;
    const DateTime end = EndOf(*offer, now, rows);
    if (end < now) continue;
    StoreItemConfig& copy = listed.emplace_back(*offer);
    copy.EndDate = end;
    copy.IsNewProduct = IsNew(copy, rows);
  }
  return listed;
}

bool IsUseful(const StoreItemConfig& offer, const Roster* roster, const CharacterRepository& characters) {
  return std::ranges::all_of(offer.Rewards, [&](const RewardConfig& reward) {
    const CharacterResponse status = StatusOf(reward.rewardId, roster ? *roster : Roster());
    if (reward.rewardType == RewardTypes::CHARACTER) return roster && status.level == 0;
    const CharacterConfig* character = characters.FindConfig(reward.rewardId);
    return reward.rewardType != RewardTypes::CHARACTER_TOKEN || !character || NeedsTokens(*character, status);
  });
}

const StoreItemConfig* FindBestPack(const StoreRepository& offers, const RewardConfig& wanted, std::string_view type) {
  const StoreItemConfig* best = nullptr;
  int bestAmount = std::numeric_limits<int>::max();
  for (const StoreItemConfig* offer : offers.GetAllConfigs()) {
    if (offer->Type != type) continue;
    for (const RewardConfig& reward : offer->Rewards) {
      if (reward.rewardId != wanted.rewardId || reward.rewardType != wanted.rewardType) continue;
      if (reward.amount <= wanted.amount || reward.amount >= bestAmount) continue;
      best = offer;
      bestAmount = reward.amount;
    }
  }
  return best;
}

bool IsAvailableToPurchase(const StoreItemConfig& offer, DateTime now, const StoreDao& rows) {
  return offer.PurchaseDailyTimes <= 0 || PurchasesToday(offer, now, rows) < offer.PurchaseDailyTimes;
}

void CountPurchase(const StoreItemConfig& offer, DateTime now, StoreDao& rows) {
  if (offer.PurchaseDailyTimes > 0) rows.SetProductDailyCount(offer.Id, PurchasesToday(offer, now, rows) + 1, now);
}

void ReachLimit(const StoreItemConfig& offer, DateTime now, StoreDao& rows) {
  if (offer.PurchaseDailyTimes > 0) rows.SetProductDailyCount(offer.Id, offer.PurchaseDailyTimes, now);
}

}  // namespace Gavelon
