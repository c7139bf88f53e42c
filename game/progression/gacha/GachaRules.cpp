#include "game/progression/gacha/GachaRules.h"

#include <algorithm>
#include <cmath>
#include <string_view>

#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"

namespace Gavelon {

namespace {

using Tables = std::vector<const GachaQualityConfig*>;

bool IsCurrency(const RewardConfig& reward, std::string_view id) {
  return reward.rewardType == RewardTypes::CURRENCY && reward.rewardId == id;
}
bool IsCoins(const RewardConfig& reward) { return IsCurrency(reward, CurrencyAmounts::SoftCurrencyString); }
bool IsGems(const RewardConfig& reward) { return IsCurrency(reward, CurrencyAmounts::HardCurrencyString); }
bool IsToken(const RewardConfig& reward) { return reward.rewardType == RewardTypes::CHARACTER_TOKEN; }
bool IsPower(const RewardConfig& reward) {
  return IsCurrency(reward, CurrencyAmounts::CalculatorPowerString) ||
         IsCurrency(reward, CurrencyAmounts::StopPowerString);
}
bool IsAvatarItem(const RewardConfig& reward) { return reward.rewardType == RewardTypes::AVATARITEM; }

// The smallest and the largest rewards of one kind. Both are null when the table has none.
struct Span {
  const RewardConfig* Least = nullptr;
  const RewardConfig* Most = nullptr;

  void Add(const RewardConfig& reward) {
    if (!Least || reward.amount < Least->amount) Least = &reward;
    if (!Most || reward.amount > Most->amount) Most = &reward;
  }
};

Span SpanOf(const GachaQualityConfig& table, bool (*isKind)(const RewardConfig&)) {
  Span span;
  for (const RewardConfig& reward : table.rewards)
    if (isKind(reward)) span.Add(reward);
  return span;
}

void AddRange(std::vector<GachaPrize>& prizes, const Tables& tables, bool (*isKind)(const RewardConfig&)) {
  Span all;
  for (const GachaQualityConfig* table : tables) {
    const Span span = SpanOf(*table, isKind);
    if (!span.Least) continue;
    all.Add(*span.Least);
    all.Add(*span.Most);
  }
  if (!all.Most || all.Most->amount == 0) return;
  const bool isFixed = all.Least->amount == all.Most->amount;
  prizes.push_back({*all.Least, Format(isFixed ? "{0}" : "{0} - {1}", all.Least->amount, all.Most->amount)});
}

// Every table gives one reward, so the least ones add up.
void AddTotal(std::vector<GachaPrize>& prizes, const Tables& tables, bool (*isKind)(const RewardConfig&)) {
  int total = 0;
  RewardConfig example;
  for (const GachaQualityConfig* table : tables) {
    const Span span = SpanOf(*table, isKind);
    if (!span.Least) continue;
    total += span.Least->amount;
    example = *span.Least;
  }
  if (IsToken(example)) example.rewardId.clear();
  if (total > 0) prizes.push_back({example, std::to_string(total)});
}

bool IsRarityGuaranteed(std::string_view rarity, const Tables& tables, const CharacterRepository& characters) {
  const auto isTokenOfRarity = [&](const RewardConfig& reward) {
    const CharacterConfig* character = IsToken(reward) ? characters.GetConfig(reward.rewardId) : nullptr;
    return character && EqualsIgnoreCase(character->Rarity, rarity);
  };
  return std::ranges::any_of(tables, [&](const GachaQualityConfig* table) {
    return !table->rewards.empty() && std::ranges::all_of(table->rewards, isTokenOfRarity);
  });
}

std::string GuaranteeKeyOf(const Tables& tables, const CharacterRepository& characters) {
  const bool isRare = IsRarityGuaranteed(RarityTypes::Rare, tables, characters);
  const bool isEpic = IsRarityGuaranteed(RarityTypes::Epic, tables, characters);
  if (isRare && isEpic) return "Gacha_Popup_Tag_RareAndEpic";
  return isEpic ? "epicGuaranteed" : isRare ? "Gacha_Popup_Tag_Rare" : "";
}

}  // namespace

static int PriceOfMinutes(double minutes, double gachaHcPerMinute) {
  return static_cast<int>(std::ceil(std::ceil(std::max(minutes, 0.0)) * gachaHcPerMinute));
}

bool IsReady(const GachaTimer& timer, DateTime now) {
  return timer.State == GachaTimerState::OPENING && now >= timer.Expiration;
}

int GetOpenPriceLocked(const GachaChestConfig& chest, double gachaHcPerMinute) {
  return PriceOfMinutes(chest.openTimeSeconds / 60.0, gachaHcPerMinute);
}

int GetOpenPrice(const GachaTimer& timer, const GachaChestConfig& chest, double gachaHcPerMinute, DateTime now) {
  if (timer.State == GachaTimerState::LOCKED) return GetOpenPriceLocked(chest, gachaHcPerMinute);
  return PriceOfMinutes((timer.Expiration - now).TotalMinutes(), gachaHcPerMinute);
}

GachaContents ContentsOf(const GachaChestConfig& chest, const GachaQualityRepository& qualities,
                         const CharacterRepository& characters) {
  Tables tables;
  for (const std::string& id : chest.rewardQualityId)
    if (const GachaQualityConfig* table = qualities.GetConfig(id)) tables.push_back(table);
  GachaContents contents{.GuaranteeKey = GuaranteeKeyOf(tables, characters)};
  AddRange(contents.Prizes, tables, IsCoins);
  AddRange(contents.Prizes, tables, IsGems);
  AddTotal(contents.Prizes, tables, IsToken);
  AddTotal(contents.Prizes, tables, IsPower);
  AddTotal(contents.Prizes, tables, IsAvatarItem);
  return contents;
}

}  // namespace Gavelon
