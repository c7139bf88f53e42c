#include "game/auction/results/screens/ItemCollectUi.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/screens/TurningRays.h"

namespace Gavelon {
namespace {

constexpr Vector2 CardSize{360, 264};
constexpr double FlightSeconds = 0.45;
constexpr double JunkReadingTime = 0.9;

// How much of a fuss a card makes.
struct Fanfare {
  const char* PriceTrigger;
  double ReadingTime;
  float Scale;
  const char* Sound;  // with sparks and rays; none for most things
};

Fanfare FanfareOf(std::string_view rarity) {
  if (rarity == RarityTypes::Epic) return {"Epic", ItemCollectUi::Lifetime - FlightSeconds, 1.2f, "sfx_collect_epic"};
  if (rarity == RarityTypes::Rare) return {"Rare", 2, 1, "sfx_collect_rare"};
  return {"Commun", 1.3, 0.85f, nullptr};
}

const AnimatorController CardMotion{
    .States = {{.Name = "In", .Length = Theme::Smooth, .Moves = {ScaleFrom(0.2f), SlideYFrom(-60)}}}};

Move Lighting(const char* star) { return ScaleFrom(0, 1, Ease::OutBack).Of(star); }

const AnimatorController StarsMotion{
    .States = {{.Name = "None", .Moves = {ScaleTo(0).Of("Star1"), ScaleTo(0).Of("Star2"), ScaleTo(0).Of("Star3")}},
               {.Name = "Old", .Length = 0.3, .Moves = {Lighting("Star1")}},
               {.Name = "Worn", .Length = 0.4, .Moves = {Lighting("Star1"), Lighting("Star2")}},
               {.Name = "New", .Length = 0.5, .Moves = {Lighting("Star1"), Lighting("Star2"), Lighting("Star3")}}}};

const AnimatorController RarityMotion{
    .States = {{.Name = "Rest"},
               {.Name = "Common", .Length = 0.3, .Moves = {ScaleFrom(0.5f)}},
               {.Name = "Rare", .Length = 0.5, .Moves = {ScaleFrom(1.8f), Flash(Theme::Cream)}},
               {.Name = "Epic", .Length = 0.7, .Moves = {ScaleFrom(2.4f), Flash(Theme::Cream), ShakeX(14)}}}};

const AnimatorController JunkMotion{
    .States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
               {.Name = "Junk", .Length = 0.3, .Moves = {FadeFrom(0), ScaleFrom(2.2f, 1, Ease::InQuad)}}}};

const AnimatorController PriceMotion{.States = {{.Name = "Rest"},
                                                {.Name = "Junk", .Length = 0.3, .Moves = {ScaleTo(0.85f)}},
                                                {.Name = "Commun", .Length = 0.4, .Moves = {ScaleFrom(0.5f)}},
                                                {.Name = "Rare", .Length = 0.6, .Moves = {ScaleFrom(0.3f, 1.05f)}},
                                                {.Name = "Epic",
                                                 .Length = 0.3,
                                                 .Moves = {ScaleFrom(1, 1.15f, Ease::InOutSine)},
                                                 .Loop = MoveLoop::BackAndForth}}};

Animator& AddStars(Widget& card) {
  Widget& stars = AddWidget<Widget>(card, "Stars").At(Anchor::Top, {0, 44}).Sized(220, 80);
  for (int star = 1; star <= 3; ++star) {
    Image& socket = AddImage(stars, "Socket", "star").Sized(78, 78);
    socket.At(Anchor::Center, {70.f * static_cast<float>(star - 2), star == 2 ? 8.f : 0.f});
    socket.Style.greyness = 1;
    socket.Style.tint = Theme::Faded;
    AddImage(socket, Format("Star{0}", star), "star").Filling();
  }
  return stars.GetObject().Add<Animator>(StarsMotion);
}

Animator& AddJunkStamp(Widget& card) {
  Box& stamp = AddWidget<Box>(card, "Junk").At(Anchor::Bottom, {0, -30}).Sized(CardSize.x + 30, 62);
  stamp.Style = Theme::Surface(Theme::Brick, Theme::Tight, 4);
  stamp.GetObject().Rotation = 4;
  AddText(stamp, "Text", Localized("JunkSold"), Theme::Small, Theme::Cream).Filling(8).Style.weight = FontWeight::Bold;
  return stamp.GetObject().Add<Animator>(JunkMotion);
}

void BuildCard(Object& root) {
  Widget& card = root.Add<Widget>().Sized(CardSize.x, CardSize.y);
  card.BlocksTaps = false;
  root.Add<Animator>(CardMotion);
  auto& ui = root.Add<ItemCollectUi>();
  ui.rays = AddTurningRays(card, 760);
  ui.rays->GetObject().SetActive(false);
  ui.face = AddWidget<Box>(card, "Face").Filling();
  ui.face->Style = Theme::Surface(Theme::Kraft, Theme::CardRadius, 6, 16);
  ui.itemNameLabel = AddOutlinedText(card, "Name", "", 38).Across(Anchor::Top, 100, Theme::Tight, -36);
  ui.itemEstimatedValue = AddOutlinedText(card, "Value", "", Theme::Title).Across(Anchor::Bottom, 88, Theme::Gap, 38);
  ui.itemEstimatedValue->Style.color = Theme::Gold;
  ui.itemPriceAnimator = ui.itemEstimatedValue->GetObject().Add<Animator>(PriceMotion);
  ui.starsAnimator = AddStars(card);
  ui.rarityBadge = AddRarityBadge(card, "Rarity").At(Anchor::Bottom, {0, -30}).Sized(290, 60);
  ui.rarityAnimator = ui.rarityBadge->GetObject().Add<Animator>(RarityMotion);
  ui.junkAnimator = AddJunkStamp(card);
}

}  // namespace

const Template ItemCollectCard{"ItemCard", BuildCard};

void ItemCollectUi::ConfigItem(const CollectedItem& item) {
  Localize(*itemNameLabel, item.Config.Id);
  itemEstimatedValue->SetText(Format("$ {0}", item.Price));
  InitStarsAnimator(item.Quality);
  IsJunk(item.Config) ? SetJunkItem() : SetRarity(item.Config.Rarity);
}

void ItemCollectUi::InitStarsAnimator(ItemQualityState quality) {
  using enum ItemQualityState;
  starsAnimator->SetTrigger(quality == OLD ? "Old" : quality == WORN ? "Worn" : "New");
}

void ItemCollectUi::SetJunkItem() {
  junkAnimator->SetTrigger("Junk");
  itemPriceAnimator->SetTrigger("Junk");
  GetObject().Scale = {0.75f, 0.75f, 1};
  readingTime = JunkReadingTime;
}

void ItemCollectUi::SetRarity(const std::string& rarity) {
  const Theme::Shade& shade = RarityStyleOf(rarity).Shade;
  face->Style = Theme::Surface(shade, Theme::CardRadius, 6, 16);
  rarityBadge->SetRarity(rarity);
  rarityAnimator->SetTrigger(rarity);

  const Fanfare fanfare = FanfareOf(rarity);
  itemPriceAnimator->SetTrigger(fanfare.PriceTrigger);
  GetObject().Scale = {fanfare.Scale, fanfare.Scale, 1};
  readingTime = fanfare.ReadingTime;
  if (!fanfare.Sound) return;
  rays->GetObject().SetActive(true);
  PlayBurst(*this, "Particles/spark", Bursts::Sparks);
  KvApp::Audio().PlaySound(fanfare.Sound);
}

Task<> ItemCollectUi::Play(Vector2 at, Ref<Widget> total) {
  const float margin = CardSize.x / 2 * GetObject().Scale.x + Theme::Gap;
  GetObject().GetWidget()->SetScreenPosition({std::clamp(at.x, margin, Display::Width - margin), at.y});
  const double shownAt = System<Clock>().GameTime();
  co_await Until([this, shownAt] { return System<Clock>().GameTime() >= shownAt + readingTime; });
  FlyTo(total->ScreenPosition());
  co_await Seconds(Lifetime - readingTime);
  GetObject().Destroy();
}

void ItemCollectUi::FlyTo(Vector2 point) {
  Widget& card = *GetObject().GetWidget();
  const auto place = [&card](Vector2 position) { card.SetScreenPosition(position); };
  TweenValue(*this, card.ScreenPosition(), point, FlightSeconds, place).SetEase(Ease::InBack);
  TweenTo(*this, GetObject(), &Object::Scale, {0.15f, 0.15f, 1}, FlightSeconds)
      .SetEase(Ease::InQuad)
      .OnComplete([&card] { card.Alpha = 0; });
}

}  // namespace Gavelon
