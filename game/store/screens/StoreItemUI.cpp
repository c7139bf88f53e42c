#include "game/store/screens/StoreItemUI.h"

#include <algorithm>

#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/roster/CharacterConfig.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/screens/RarityBadge.h"
#include "game/progression/gacha/GachaConfig.h"
#include "game/progression/rewards/RewardLook.h"
#include "game/store/screens/ProductOfferVisibilityCheck.h"

namespace Gavelon {
namespace {

using namespace Theme;

constexpr float PriceHeight = 108;
constexpr float RibbonReach = 150;  // from the corner, along both edges

bool IsPack(const StoreItemConfig& offer) {
  return offer.Type == StoreTypes::HCPACK || offer.Type == StoreTypes::SCPACK;
}

std::string PictureOf(const StoreItemConfig& offer, const RewardLook& look) {
  if (offer.Asset.empty()) return look.Picture;
  if (offer.Rewards.front().rewardType == RewardTypes::GACHA) return GachaChestConfig{.asset = offer.Asset}.IconKey();
  return IsPack(offer) ? "Store/Textures/" + offer.Asset : look.Picture;
}

// Across the upper left corner.
void AddRibbon(Widget& card, std::string_view textKey) {
  Widget& corner = AddWidget<Widget>(card, "Tag").At(Anchor::UpperLeft).Sized(2 * RibbonReach, 2 * RibbonReach);
  corner.IgnoresLayout = corner.ClipsChildren = true;
  Box& ribbon = AddWidget<Box>(corner, "Ribbon").At(Anchor::Center, {-RibbonReach / 2, RibbonReach / 2});
  ribbon.Sized(3 * RibbonReach, 52).Style = Surface(Brick, 0, 3, 8);
  ribbon.GetObject().Rotation = 45;
  Label& text = AddText(ribbon, "Text", Localized(textKey), 26, Cream).At(Anchor::Center).Sized(168, 46);
  text.Style.weight = FontWeight::Bold;
  text.Style.wraps = false;
}

void AddTag(Widget& card, const std::string& tag) {
  if (tag == StoreTagTypes::BEST_OFFER) AddRibbon(card, "StoreItemBestOffer");
  if (tag == StoreTagTypes::MOST_POPULAR) AddRibbon(card, "StoreItemMostPopular");
}

void AddCharacterRarity(Widget& display, const RewardConfig& reward) {
  if (reward.rewardType != RewardTypes::CHARACTER && reward.rewardType != RewardTypes::CHARACTER_TOKEN) return;
  const auto* character = GameServices::GetService<CharacterRepository>().FindConfig(reward.rewardId);
  if (!character) return;
  AddRarityBadge(display, "Rarity", character->Rarity).At(Anchor::Top, {0, 10}).GetObject().Scale = {0.8f, 0.8f, 1};
}

void AddReward(Stack& card, const StoreItemConfig& offer) {
  const RewardConfig& reward = offer.Rewards.front();
  const RewardLook look = LookOf(reward);
  Widget& display = AddWidget<Widget>(card, "Display").Filling();
  AddImage(display, "Glow", "Popups/glow").Filling(-Tight);
  Widget& picture = AddImage(display, "Picture").Filling(Tight);
  static_cast<Image&>(picture).Load(PictureOf(offer, look));
  AddCharacterRarity(display, reward);
  AddOutlinedText(display, "Amount", look.Amount, Title).Across(Anchor::Bottom, 76, Tight);
  if (look.NameKey.empty()) return;
  Label& name = AddText(card, "Name", Localized(look.NameKey), 28);
  name.Style.weight = FontWeight::Bold;
  name.Style.wraps = false;
}

}  // namespace

void StoreItemUI::SetPurchasable(bool isPurchasable) {
  purchaseButton->Interactable = isPurchasable;
  maskDisabled->GetObject().SetActive(!isPurchasable);
  if (isPurchasable)
    return purchaseButton->SetPrice(Price::FromConfig(ItemConfig.PriceType, ItemConfig.Price, ItemConfig.IapPrice));
  purchaseButton->SetPrice({});
  Localize(*purchaseButton->label->Text, "StoreBoughtToday");
}

StoreItemUI& AddOfferButtons(Stack& card, const StoreItemConfig& offer) {
  auto& item = card.GetObject().Add<StoreItemUI>();
  item.ItemConfig = offer;

  Box& mask = AddWidget<Box>(card, "Mask").Filling();
  const Color veil = {Cardboard.Bottom.r, Cardboard.Bottom.g, Cardboard.Bottom.b, 0.6f};
  mask.Style = {.top = veil, .bottom = veil, .radius = CardRadius, .borderColor = {}};
  mask.IgnoresLayout = true;
  item.maskDisabled = mask;

  item.purchaseButton = AddPriceButton(card, "Buy");
  item.purchaseButton->Across(Anchor::Top, PriceHeight);
  if (std::ranges::count(offer.Rewards, std::string_view(RewardTypes::GACHA), &RewardConfig::rewardType)) {
    item.infoButton = AddIconButton(card, "Info", "info").At(Anchor::UpperRight, {-Tight, -Tight}).Sized(72, 78);
    item.infoButton->IgnoresLayout = true;
  }
  item.SetPurchasable(true);
  if (offer.IsNewProduct) card.GetObject().Add<ProductOfferVisibilityCheck>(offer);
  return item;
}

StoreItemUI& AddOfferTile(WidgetParent parent, const StoreItemConfig& offer) {
  Stack& card = AddCard(parent, offer.Id).Filling();
  card.Surface = Surface(Cardboard, CardRadius, 5, 10);
  card.Padding = Tight;
  card.Spacing = 4;
  AddReward(card, offer);
  StoreItemUI& tile = AddOfferButtons(card, offer);
  if (IsPack(offer)) AddTag(card, offer.Tag);
  return tile;
}

}  // namespace Gavelon
