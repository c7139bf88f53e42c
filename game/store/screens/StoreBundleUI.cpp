#include "game/store/screens/StoreBundleUI.h"

#include "engine/data/Text.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/roster/CharacterConfig.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/core/screens/RarityBadge.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {
namespace {

using namespace Theme;

constexpr float RewardHeight = 260;
constexpr float FigureHeight = 600;
constexpr float StickerSize = 196;

// Coins and gems lie in piles, as in the packs.
std::string PictureOf(const RewardConfig& reward, const RewardLook& look) {
  const bool isCoins = reward.rewardId == CurrencyAmounts::SoftCurrencyString;
  if (!isCoins && reward.rewardId != CurrencyAmounts::HardCurrencyString) return look.Picture;
  const int size = reward.amount <= 1000 ? 1 : reward.amount <= 5000 ? 3 : 5;
  return Format("Store/Textures/{0}{1}", isCoins ? "scpack" : "hcpack", size);
}

// Names the character below the picture, which makes room, and shows the rarity.
void AddOwner(Box& well, Widget& display, const CharacterConfig& character) {
  constexpr float nameHeight = 44;
  display.Size.y = -nameHeight;
  display.GetObject().Position.y = nameHeight / 2;
  well.Style = Inset(RarityStyleOf(character.Rarity).Shade, CardRadius, 3);
  AddRarityEmblem(well, character.Rarity).At(Anchor::UpperRight, {10, 10}).Sized(76, 76);
  Label& name = AddOutlinedText(well, "Name", Localized(character.Name), Small);
  name.Across(Anchor::Bottom, nameHeight, 8, 8).Style.wraps = false;
}

// `owner` is the character whose tokens these are, or null.
void AddReward(Stack& rewards, const RewardConfig& reward, const CharacterConfig* owner) {
  const RewardLook look = LookOf(reward);
  if (!look.IsShown()) return;
  Box& well = AddWidget<Box>(rewards, reward.rewardType + " " + reward.rewardId).Filling();
  well.Style = Inset(Kraft, CardRadius, 3);
  Widget& display = AddWidget<Widget>(well, "Display").Filling();
  AddImage(display, "Glow", "Popups/glow").Filling();
  AddImage(display, "Picture").Filling(Gap).Load(PictureOf(reward, look));
  if (!look.Amount.empty())
    AddOutlinedText(display, "Amount", look.Amount, Heading).Across(Anchor::Bottom, 68, Tight, 6).Style.wraps = false;
  if (owner) AddOwner(well, display, *owner);
}

void AddRewards(Stack& column, const StoreItemConfig& offer) {
  Stack& rewards = AddRow(column, "Rewards", RewardHeight);
  rewards.Spacing = Tight;
  const auto& characters = GameServices::GetService<CharacterRepository>();
  for (const RewardConfig& reward : offer.Rewards) {
    const bool isNamedOnCard = reward.rewardId == offer.Asset;  // in a character's own bundle
    AddReward(rewards, reward, isNamedOnCard ? nullptr : characters.FindConfig(reward.rewardId));
  }
}

void AddDiscount(Widget& card, float discount) {
  Image& sticker =
      AddImage(card, "Discount", "Store/sticker").At(Anchor::UpperLeft, {-22, 34}).Sized(StickerSize, StickerSize);
  sticker.IgnoresLayout = true;
  sticker.GetObject().Rotation = 12;
  Label& text = AddOutlinedText(sticker, "Text", "", Heading).Filling(Gap);
  text.Style.wraps = false;
  text.SetText(Replace(Localization::Get("StoreDiscount"), "${VALUE}", Format("{0:00}", discount * 100)));
}

void AddStory(Stack& column, std::string_view textKey, Color color = Faded, float margin = 0) {
  if (textKey.empty()) return;
  Label& story = AddParagraph(column, "Story", Localized(textKey), color);
  story.Style.size = Small;
  story.Size.x = -2 * margin;
}

// Returns the column beside the figure.
Stack& AddCharacter(Stack& card, const StoreItemConfig& offer) {
  const auto* character = GameServices::GetService<CharacterRepository>().GetConfig(offer.Asset);
  Stack& row = AddRow(card, "Character", FigureHeight);
  Stack& column = AddColumn(row, "Beside", Tight);
  if (!character) return column;
  Image& figure = AddImage(row, "Figure").Sized(FigureHeight * 0.65f, FigureHeight);
  figure.Style.keepsAspect = false;  // it is drawn to fill a tall image
  figure.Load(character->FullPhoto);
  figure.GetObject().SetSiblingIndex(0);
  const RarityStyle& rarity = RarityStyleOf(character->Rarity);
  AddTitle(column, "Name", Localized(character->Name), rarity.Shade.Bottom).Style.wraps = false;
  // Unlike on a tile, only a rarity in lower case counts.
  AddRarityBadge(column, "Rarity", character->Rarity == ToLower(character->Rarity) ? character->Rarity : "");
  AddStory(column, character->Description);
  AddStory(column, offer.DescriptionKey, Ink);  // what the character is good at
  return column;
}

}  // namespace

StoreItemUI& AddBundleCard(WidgetParent parent, const StoreItemConfig& offer) {
  Stack& card = AddCard(parent, offer.Id).Across(Anchor::Top, 0);
  card.FitsContent = true;
  card.Surface = Surface(Cardboard, PanelRadius, 6, 16);
  const bool hasCharacter = offer.Type == StoreTypes::CHAR_BUNDLE;
  Stack& column = hasCharacter ? AddCharacter(card, offer) : card;
  if (!hasCharacter) AddStory(card, offer.DescriptionKey, Faded, StickerSize);
  AddRewards(column, offer);
  StoreItemUI& bundle = AddOfferButtons(card, offer);
  bundle.purchaseButton->Across(Anchor::Top, ButtonHeight + ButtonDepth);
  bundle.purchaseButton->label->Text->Style.size = Title;
  if (offer.Discount > 0) AddDiscount(card, offer.Discount);
  return bundle;
}

}  // namespace Gavelon
