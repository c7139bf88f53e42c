#include "game/auction/lots/screens/RarityIndicator.h"

#include <cmath>

#include "engine/core/Waits.h"

namespace Gavelon {
namespace {

const AnimatorController InOutMotion{
    .States = {
        {.Name = "Hidden", .Moves = {FadeTo(0)}},
        {.Name = "Play", .Length = 2, .Next = "Out", .Moves = {FadeFrom(1), SlideYFrom(0, 60, Ease::OutCubic)}},
        {.Name = "Out", .Length = Theme::Smooth, .Next = "Hidden", .Moves = {FadeTo(0), SlideYTo(90)}},
    }};

// The rarer the item, the livelier its label.
const AnimatorController RarityMotion{
    .States = {
        {.Name = "Rest"},
        {.Name = "Common", .Length = 0.3, .Next = "Rest", .Moves = {ScaleFrom(0.4f)}},
        {.Name = "Rare", .Length = 0.4, .Next = "Rest", .Moves = {ScaleFrom(0), Flash(Theme::Cream)}},
        {.Name = "Epic", .Length = 0.6, .Next = "Rest", .Moves = {ScaleFrom(0), Flash(Theme::Cream), ShakeX(14)}},
        {.Name = "Legendary", .Length = 0.8, .Next = "Rest", .Moves = {ScaleFrom(0), Flash(Theme::Cream), ShakeX(22)}},
    }};

}  // namespace

Task<> RarityIndicator::ShowRarity(std::string rarity) {
  co_await Seconds(DelayMilliseconds / 1000.0);
  inOutAnimator->SetTrigger("Play");
  rarityAnimator->SetTrigger(rarity);
  rarityText->SetRarity(rarity);
  co_await inOutAnimator->Reaching("Play");
  co_await Seconds(std::trunc(inOutAnimator->StateLength() + inOutAnimator->NormalizedTime()));
}

RarityIndicator& AddRarityIndicator(WidgetParent parent) {
  Widget& label = AddWidget<Widget>(parent, "RarityIndicator").At(Anchor::Top);
  auto& indicator = label.GetObject().Add<RarityIndicator>();
  indicator.rarityText = AddRarityBadge(label, "Rarity");
  label.Size = indicator.rarityText->Size;
  label.Pivot = Anchor::Bottom;
  indicator.inOutAnimator = label.GetObject().Add<Animator>(InOutMotion);
  indicator.rarityAnimator = indicator.rarityText->GetObject().Add<Animator>(RarityMotion);
  return indicator;
}

}  // namespace Gavelon
