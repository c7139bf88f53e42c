#include "game/progression/gacha/RewardAnalytics.h"

#include <algorithm>
#include <optional>

#include "framework/core/signals/GameServices.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/VirtualOffersAndTransactionsAnalytics.h"
#include "game/progression/gacha/GachaController.h"

namespace Gavelon {
namespace {

// A character that the roster lacks has just these tokens.
Task<std::optional<int>> TokensOf(Ref<Owner>, RewardConfig reward) {
  const auto roster = co_await GameServices::GetService<CharacterModel>().GetCharacters();
  if (!roster) co_return std::nullopt;
  const auto character = std::ranges::find(*roster, reward.rewardId, &CharacterResponse::id);
  co_return character == roster->end() ? reward.amount : character->tokens;
}

Task<std::optional<int>> ChestsLike(Ref<Owner>, std::string chestId) {
  const GachaChestConfig* chest = GameServices::GetService<GachaRepository>().GetConfig(chestId);
  if (!chest) co_return std::nullopt;
  co_return co_await GameServices::GetService<GachaController>().GetGachaTypeAmount(chest->type);
}

// How much the player has of the reward's kind now. Empty when that can't be read.
Task<std::optional<int>> BalanceOf(Ref<Owner> owner, RewardConfig reward) {
  if (reward.rewardType == RewardTypes::CHARACTER_TOKEN) co_return co_await TokensOf(owner, reward);
  if (reward.rewardType == RewardTypes::GACHA) co_return co_await ChestsLike(owner, reward.rewardId);
  const auto balances = co_await GameServices::GetService<CurrencyModel>().Get();
  if (!balances) co_return std::nullopt;
  CurrencyAmounts amounts = *balances;
  const int* balance = amounts.Find(reward.rewardId);
  co_return balance ? std::optional(*balance) : std::nullopt;
}

}  // namespace

std::string ReportedKindOf(const std::string& rewardType, const std::string& rewardId) {
  static constexpr std::string_view Things[] = {RewardTypes::CITY, RewardTypes::ITEM, RewardTypes::CHARACTER_TOKEN,
                                                RewardTypes::GACHA, RewardTypes::CHARACTER};
  return std::ranges::count(Things, rewardType) ? rewardType : rewardId;
}

Task<> LogRewardTransactions(Ref<Owner> owner, std::vector<RewardConfig> rewards,
                             std::string (*creditOf)(const RewardConfig& reward), std::string source) {
  std::vector<std::string> current, delta, credit;
  for (const RewardConfig& reward : rewards) {
    const std::string name = creditOf(reward);
    const std::optional<int> balance = name.empty() ? std::nullopt : co_await BalanceOf(owner, reward);
    if (!balance) continue;
    current.push_back(std::to_string(*balance));
    delta.push_back(std::to_string(reward.amount));
    credit.push_back(name);
  }
  GameServices::GetService<VirtualOffersAndTransactionsAnalytics>().LogVirtualTransaction(current, delta, credit,
                                                                                          source);
}

}  // namespace Gavelon
