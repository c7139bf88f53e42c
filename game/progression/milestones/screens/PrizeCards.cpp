/*
 * Builds the cards of a row in three layers. The exported functions decide whether an unlock or a
 * reward gets a card and where its picture and text come from. AddPrizeCard() makes the box and
 * shares the row's width anew, and AddPrizePicture() puts the glow and the picture into it. The
 * text is added last, at the bottom.
 */
#include "game/progression/milestones/screens/PrizeCards.h"

#include <algorithm>
#include <string_view>

#include "framework/services/localization/Localize.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/progression/milestones/screens/LevelWidgets.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {
namespace {

constexpr float CardWidth = 268;

// Holds views only, so whatever they point to must outlive the look. The table below uses
// constants.
struct UnlockLook {
  std::string_view id, picture, prefixKey, nameKey;
};

constexpr UnlockLook Unlocks[] = {
    {UnlockId::Calculator, "Powers/icon_calculator", "LevelUpUnlockPower", "PowerCalculatorName"},
    {UnlockId::BidBoom, "Powers/icon_stop", "LevelUpUnlockPower", "PowerBidBoomName"},
    {UnlockId::Pawnshop, "pawnshop", "LevelUpUnlockFunction", "FunctionNamePawnshop"},
    {UnlockId::Haul, "truck", "LevelUpUnlockFunction", "FunctionNameHaul"},
    {UnlockId::AvatarItem, "avatar_item_icon", "LevelUpUnlockFunction", "FunctionNameAvatar"},
};

// The cards of a row become narrower when more than three share it.
Box& AddPrizeCard(Stack& row, std::string_view name, const Theme::Shade& shade, float height) {
  Box& card = AddWidget<Box>(row, std::string(name)).Sized(CardWidth, height);
  card.Style = Theme::Surface(shade, Theme::CardRadius, 5, 8);
  const auto& cards = row.GetObject().Children();
  // Keeps the row as wide as three full cards with their gaps. With a spacing of 20 and four
  // cards, each gets 3 * 288 / 4 - 20 = 196, and 4 * 196 + 3 * 20 = 844 = 3 * 268 + 2 * 20.
  const float share = (3 * (CardWidth + row.Spacing)) / static_cast<float>(cards.size()) - row.Spacing;
  // Earlier cards shrink as well, so the row must hold nothing but cards. Up to three cards keep
  // the full width.
  for (const auto& each : cards) each->GetWidget()->Size.x = std::min(CardWidth, share);
  return card;
}

void AddPrizePicture(Box& card, std::string_view picture, float height) {
  AddImage(card, "Glow", "Milestones/glow").Across(Anchor::Top, height + 2 * Theme::Tight);
  AddImage(card, "Picture", picture).Across(Anchor::Top, height, Theme::Tight, -Theme::Tight);
}

void AddUnlockCard(Stack& row, const UnlockLook& look) {
  Box& card = AddPrizeCard(row, look.id, Theme::Teal, UnlockCardHeight);
  AddPrizePicture(card, look.picture, 176);
  const LabelText text = Localized("LevelUpPrize", Localization::Get(look.prefixKey), Localization::Get(look.nameKey));
  AddText(card, "Text", text, Theme::Small, Theme::Cream).Across(Anchor::Bottom, 120, Theme::Tight, 24);
}

// Narrower than LookOf(), which also has pictures for energy and trophies. Those get no card here.
bool HasCard(const RewardConfig& reward) {
  static constexpr std::string_view Balances[] = {
      CurrencyAmounts::SoftCurrencyString, CurrencyAmounts::HardCurrencyString, CurrencyAmounts::CalculatorPowerString,
      CurrencyAmounts::StopPowerString};
  return std::ranges::count(Balances, reward.rewardId) || reward.rewardType == RewardTypes::GACHA ||
         reward.rewardType == RewardTypes::CHARACTER_TOKEN;
}

}  // namespace

void AddPrizeUnlocked(Stack& row, const std::string& unlock) {
  // Cities come first because they aren't in the table. The look is built within the call, so that
  // its views are used before the statement ends. The id of the city is also the key of its name.
  if (unlock.contains("City") || unlock.contains("city"))
    return AddUnlockCard(row, {unlock, CityBadgeOf(unlock), "LevelUpUnlockCity", unlock});
  // An unlock that merely contains the avatar id uses the common avatar entry. Other ids must
  // match an entry exactly.
  const std::string_view id = unlock.contains(UnlockId::AvatarItem) ? UnlockId::AvatarItem : std::string_view(unlock);
  const auto* look = std::ranges::find(Unlocks, id, &UnlockLook::id);
  if (look != std::end(Unlocks)) AddUnlockCard(row, *look);
}

void AddPrizeReward(Stack& row, const RewardConfig& reward) {
  if (!HasCard(reward)) return;
  const RewardLook look = LookOf(reward);
  Box& card = AddPrizeCard(row, reward.rewardId, Theme::Kraft, RewardCardHeight);
  AddPrizePicture(card, look.Picture, 160);
  AddOutlinedText(card, "Amount", look.Amount, Theme::Heading).Across(Anchor::Bottom, 72, Theme::Tight, 8);
}

}  // namespace Gavelon
