/*
 * Turns a reward into a picture, an amount and the key of its name. LookOf() first compares the id
 * with the fixed balances, then picks a helper by the reward's type. The helpers look the id up in
 * the repository of their kind and choose what to show if it isn't there. Nothing is kept between
 * calls.
 */
#include "game/progression/rewards/RewardLook.h"

#include <string_view>

#include "engine/data/Format.h"
#include "framework/core/signals/GameServices.h"
#include "game/characters/avatars/AvatarItemConfig.h"
#include "game/characters/roster/CharacterConfig.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/core/items/ItemConfig.h"
#include "game/progression/cities/CityConfig.h"
#include "game/progression/gacha/GachaConfig.h"

namespace Gavelon {
namespace {

struct BalanceLook {
  std::string_view id;
  const char* picture;
  const char* amountFormat = "{0}";
};

// Found by id alone. Only the soft currency has a format of its own: 500 becomes "$500", while 8
// of the hard currency stays "8".
constexpr BalanceLook Balances[] = {
    {CurrencyAmounts::SoftCurrencyString, "softcurrency", "${0}"},
    {CurrencyAmounts::HardCurrencyString, "hardcurrency"},
    {CurrencyAmounts::CalculatorPowerString, "Powers/icon_calculator"},
    {CurrencyAmounts::StopPowerString, "Powers/icon_stop"},
    {CurrencyAmounts::EnergyString, "energy"},
    {CurrencyAmounts::TrophiesString, "trophy"},
};

// Null if the repository doesn't know the id, so callers must test the result before they use it.
template <class Repository>
const auto* RecordOf(const RewardConfig& reward) {
  return GameServices::GetService<Repository>().FindConfig(reward.rewardId);
}

// The amount is formatted before the lookup because both results need it: two unknown chests still
// show "2x".
RewardLook ChestLook(const RewardConfig& reward) {
  const std::string amount = Format("{0}x", reward.amount);
  const auto* chest = RecordOf<GachaRepository>(reward);
  return chest ? RewardLook{chest->IconKey(), amount, chest->nameKey} : RewardLook{"chest", amount};
}

RewardLook TokenLook(const RewardConfig& reward) {
  const std::string amount = std::to_string(reward.amount);
  const auto* character = RecordOf<CharacterRepository>(reward);
  return character ? RewardLook{character->TokenPhoto, amount, character->Name} : RewardLook{"GachaUI/Token", amount};
}

// Leaves the amount empty, even if the reward has one. An unknown id gives an empty look, which
// isn't shown.
RewardLook CharacterLook(const RewardConfig& reward) {
  const auto* character = RecordOf<CharacterRepository>(reward);
  return character ? RewardLook{.Picture = character->PortraitPhoto, .NameKey = character->Name} : RewardLook{};
}

RewardLook CityLook(const RewardConfig& reward) {
  const auto* city = RecordOf<CityRepository>(reward);
  return city ? RewardLook{.Picture = city->CityBadge, .NameKey = city->Id} : RewardLook{};
}

// The id of an item is also the key of its name, as with cities.
RewardLook ItemLook(const RewardConfig& reward) {
  const auto* item = RecordOf<ItemRepository>(reward);
  return item ? RewardLook{item->Thumbnail, Format("{0}x", reward.amount), item->Id} : RewardLook{};
}

// The crowns of the leagues look like their emblems.
std::string AvatarItemPicture(const std::string& asset) {
  // An asset with both "crown" and "brass" in its name gives "League/Icons/brass". A crown that
  // names none of the three leagues falls through to the general icon.
  if (asset.contains("crown"))
    for (const char* league : {"brass", "metal", "wood"})
      if (asset.contains(league)) return std::string("League/Icons/") + league;
  return "avatar_item_icon";
}

RewardLook AvatarItemLook(const RewardConfig& reward) {
  const auto* item = RecordOf<AvatarRepository>(reward);
  // The empty asset selects the general icon, so an unknown avatar item is still shown, only
  // without a name.
  if (!item) return {.Picture = AvatarItemPicture("")};
  return {.Picture = AvatarItemPicture(item->Asset), .NameKey = item->Name};
}

}  // namespace

RewardLook LookOf(const RewardConfig& reward) {
  // Balances go before the types, so a reward with such an id never reaches the checks below,
  // whatever its type.
  for (const BalanceLook& balance : Balances)
    if (reward.rewardId == balance.id) return {balance.picture, Format(balance.amountFormat, reward.amount)};
  // Both types of chest are looked up in the same repository.
  if (reward.rewardType == RewardTypes::GACHA || reward.rewardType == RewardTypes::PAWN_GACHA) return ChestLook(reward);
  if (reward.rewardType == RewardTypes::CHARACTER_TOKEN) return TokenLook(reward);
  if (reward.rewardType == RewardTypes::CHARACTER) return CharacterLook(reward);
  if (reward.rewardType == RewardTypes::CITY) return CityLook(reward);
  if (reward.rewardType == RewardTypes::ITEM) return ItemLook(reward);
  if (reward.rewardType == RewardTypes::AVATARITEM) return AvatarItemLook(reward);
  // Also reached by a "currency" whose id isn't among the balances. Its picture is empty, so
  // IsShown() is false.
  return {};
}

}  // namespace Gavelon
