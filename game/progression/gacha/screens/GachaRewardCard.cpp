#include "game/progression/gacha/screens/GachaRewardCard.h"

#include <algorithm>

#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/roster/CharacterConfig.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/currencies/CurrencyAmounts.h"
#include "game/core/items/ItemConfig.h"
#include "game/core/screens/RarityBadge.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {
namespace {

using namespace Theme;

constexpr float WindowHeight = 464;

// Empty for what has no rarity.
std::string RarityOf(const RewardConfig& reward) {
  if (reward.rewardType == RewardTypes::ITEM) {
    const auto* item = GameServices::GetService<ItemRepository>().FindConfig(reward.rewardId);
    return item ? item->Rarity : "";
  }
  const auto* character = GameServices::GetService<CharacterRepository>().FindConfig(reward.rewardId);
  return character ? character->Rarity : "";
}

const Shade& ShadeOf(const RewardConfig& reward, std::string_view rarity) {
  if (!rarity.empty()) return RarityStyleOf(rarity).Shade;
  if (reward.rewardId == CurrencyAmounts::SoftCurrencyString) return Amber;
  if (reward.rewardId == CurrencyAmounts::HardCurrencyString) return Teal;
  return Brick;
}

Box& AddSide(GachaRewardCard& card, std::string name, const Shade& shade) {
  Box& side = AddWidget<Box>(card, std::move(name)).Filling();
  side.Style = Surface(shade, PanelRadius, 12, 26);
  return side;
}

void AddFace(GachaRewardCard& card, const RewardLook& look, std::string_view rarity) {
  Box& face = AddSide(card, "Face", card.shade);
  Box& window = AddWidget<Box>(face, "Window").Across(Anchor::Top, WindowHeight, Gap, -Gap);
  window.Style = Inset(Cardboard, CardRadius, 5);
  AddImage(window, "Glow", "Milestones/glow").Filling(-10);
  AddImage(window, "Picture", look.Picture).Filling(Gap);
  if (!rarity.empty()) AddRarityBadge(face, "Rarity", rarity).At(Anchor::Top, {0, -Gap - WindowHeight + 32});

  const auto addText = [&](const char* name, const LabelText& text, float size, float height, float above) {
    AddOutlinedText(face, name, text, size).Across(Anchor::Bottom, height, Gap, above).Style.wraps = height > 80;
  };
  if (look.NameKey.empty()) {
    addText("Amount", look.Amount, Huge, 190, Tight);
  } else if (look.Amount.empty()) {
    addText("Name", Localized(look.NameKey), Title, 180, Tight);
  } else {
    addText("Name", Localized(look.NameKey), Heading, 94, 94);
    addText("Amount", look.Amount, Title, 80, Tight);
  }
  card.face = face;
}

}  // namespace

void GachaRewardCard::Rise(Vector2 from) {
  Object& object = GetObject();
  object.Motion.Offset = from;
  object.Motion.Scale = {0.2f, 0.2f};
  TweenTo(*this, object, &Object::Motion, &Pose::Offset, {0, 0}, 0.42).SetEase(Ease::OutBack);
  TweenTo(*this, object, &Object::Motion, &Pose::Scale, {1, 1}, 0.42).SetEase(Ease::OutBack);
}

Tween GachaRewardCard::Flip() {
  Object& object = GetObject();
  Sequence flip(*this);
  flip.Append(TweenTo(*this, object, &Object::Motion, &Pose::Scale, {0.02f, 1.12f}, 0.11).SetEase(Ease::InQuad));
  flip.AppendCallback([this] {
    back->GetObject().SetActive(false);
    face->GetObject().SetActive(true);
    GetObject().Motion.Flash = {1, 1, 1, 0.9f};
    TweenTo(*this, GetObject(), &Object::Motion, &Pose::Flash, {1, 1, 1, 0}, 0.4);
  });
  flip.Append(TweenTo(*this, object, &Object::Motion, &Pose::Scale, {1, 1}, 0.3).SetEase(Ease::OutBack));
  return flip;
}

void GachaRewardCard::Leave() {
  Object& object = GetObject();
  TweenTo(*this, object, &Object::Motion, &Pose::Offset, {0, 900}, 0.22).SetEase(Ease::InQuad).OnComplete([&object] {
    object.Destroy();
  });
  TweenTo(*this, object, &Object::Motion, &Pose::Opacity, 0, 0.22);
}

GachaRewardCard& AddGachaRewardCard(WidgetParent parent, const RewardConfig& reward) {
  auto& card =
      AddWidget<GachaRewardCard>(parent, "Card").Sized(GachaRewardCard::CardSize.x, GachaRewardCard::CardSize.y);
  const std::string rarity = RarityOf(reward);
  card.shade = ShadeOf(reward, rarity);
  card.isPrecious = RarityTypes::GetPriority(rarity) >= RarityTypes::GetPriority(RarityTypes::Epic);
  AddFace(card, LookOf(reward), rarity);
  card.face->GetObject().SetActive(false);
  Box& back = AddSide(card, "Back", RarityStyleOf(RarityTypes::Epic).Shade);
  back.Style.borderColor = Amber.Bottom;
  AddImage(back, "Pattern", "Gacha/cardback").Filling(Gap);
  card.back = back;
  return card;
}

}  // namespace Gavelon
