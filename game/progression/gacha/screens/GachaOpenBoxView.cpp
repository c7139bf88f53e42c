#include "game/progression/gacha/screens/GachaOpenBoxView.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "engine/motion/Animator.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/localization/Localize.h"
#include "game/core/config/RarityConfig.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/core/screens/HudController.h"
#include "game/core/screens/RarityBadge.h"
#include "game/core/screens/TurningRays.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {
namespace {

constexpr float ChestSize = 700;
constexpr Vector2 ChestPlace{0, -400};
constexpr Vector2 CardPlace{0, 620};  // from the middle of the chest

const AnimatorController HintMotion{.States = {{.Name = "Hidden", .Length = 0.15, .Moves = {FadeTo(0)}},
                                               {.Name = "Wait", .Length = 0.7, .Next = "Beckon", .Moves = {FadeTo(0)}},
                                               {.Name = "Beckon",
                                                .Length = 0.55,
                                                .Moves = {FadeFrom(0.35f), ScaleFrom(0.94f, 1.04f, Ease::InOutSine)},
                                                .Loop = MoveLoop::BackAndForth}}};

// Holds its timeline until the player touches the screen or presses a key.
class GachaWaitForClick final : public TimelineClip {
 public:
  explicit GachaWaitForClick(GachaOpenBoxView* waiting) : view(waiting) {}

  void Entered() override { Wait(); }

 private:
  Task<> Wait() {
    GetTimeline().SetSpeed(0);
    view->SetWaiting(true);
    co_await Until([] { return System<Input>().IsAnythingHeld(); });
    view->SetWaiting(false);
    GetTimeline().SetSpeed(1);
  }

  GachaOpenBoxView* view;
};

void PlaySound(std::string_view name) { KvApp::Audio().PlaySound(name); }

// A chest without sounds of its own has those of the basic one.
void PlayChestSound(std::string_view asset, std::string_view event) {
  if (KvApp::Audio().PlaySound(Format("sfx_gacha_{0}_{1}", asset, event)).IsStopped())
    PlaySound(Format("sfx_gacha_basic_{0}", event));
}

// The rewards that have a card.
std::vector<RewardConfig> ReadRewards(const std::vector<GachaRewardResponse>& responses) {
  std::vector<RewardConfig> rewards;
  for (const GachaRewardResponse& response : responses) {
    const RewardConfig reward{response.rewardId, response.rewardType, ParseInt(response.amount).value_or(0)};
    if (reward.amount > 0 && LookOf(reward).IsShown())
      rewards.push_back(reward);
    else
      KvDebug::LogError(Format("[GachaOpenBoxView] No card for the reward {0} of type {1}, amount {2}",
                               response.rewardId, response.rewardType, response.amount));
  }
  return rewards;
}

// The balances on the screen may change now.
void Announce(const std::vector<GachaRewardResponse>& rewards) {
  if (std::ranges::count(rewards, CurrencyAmounts::TrophiesString, &GachaRewardResponse::rewardId))
    GameServices::GetService<SignalDispatcher>().Dispatch<OnUpdateProgression>();
  GameServices::GetService<CurrencyModel>().DispatchBalances();
}

// The number in the top bar to which a reward belongs. Empty without one.
Ref<AnimatedUICounter> CounterOf(const RewardConfig& reward) {
  const auto* hud = System<Scenes>().FindFirst<HudController>();
  if (hud && reward.rewardId == CurrencyAmounts::SoftCurrencyString) return hud->currencyTxt;
  if (hud && reward.rewardId == CurrencyAmounts::HardCurrencyString) return hud->hardCurrencyTxt;
  return {};
}

struct GridPlace {
  Vector2 center;
  float scale;
};

// Rows of up to two or three cards. The last row is centred.
GridPlace PlaceInGrid(size_t index, size_t count) {
  const size_t columns = count <= 1 ? 1 : count <= 4 ? 2 : 3;
  const size_t rows = (count + columns - 1) / columns;
  const size_t row = index / columns;
  const size_t inRow = std::min(columns, count - row * columns);
  const float scale = columns == 3 ? 0.6f : columns == 2 ? 0.86f : 1.1f;
  const Vector2 step = (GachaRewardCard::CardSize + Vector2{60, 70}) * scale;
  const float x = static_cast<float>(index % columns) - static_cast<float>(inRow - 1) / 2;
  const float y = static_cast<float>(rows - 1) / 2 - static_cast<float>(row);
  return {{x * step.x, y * step.y}, scale};
}

}  // namespace

void GachaOpenBoxView::Created() {
  GameServices::GetService<SignalDispatcher>().AddListener<GachaOpenBoxSignal>(
      *this, [this](const GachaOpenBoxSignal& signal) { OpenBox(signal); });
  KvBackKeyManager::Instance().RegisterRecurringBackKeyEvent(*this, [this] { HandleBackKey(); });
  chest->Landed.Listen(*this, [this](float strength) {
    TweenShake(*this, stage->GetObject(), 0.35, {10 * strength, 34 * strength}, 16);
  });

  const auto addTimeline = [this](std::initializer_list<std::pair<double, void (GachaOpenBoxView::*)()>> steps,
                                  std::initializer_list<double> pauses, double length) {
    auto& timeline = GetObject().Add<Timeline>();
    for (const auto& [time, step] : steps) timeline.Mark(time, [this, step] { (this->*step)(); });
    for (const double time : pauses) timeline.Add<GachaWaitForClick>(time, 0, this);
    timeline.SetLength(length);
    return Ref<Timeline>(timeline);
  };
  using View = GachaOpenBoxView;
  begin = addTimeline({{0.15, &View::Fall},
                       {1.01, &View::Open},
                       {1.25, &View::ShineLight},
                       {1.32, &View::ShowNextCard},
                       {1.85, &View::FlipCard}},
                      {1, 2.4}, 2.4);
  middle = addTimeline({{0, &View::RemoveCard}, {0.12, &View::ShowNextCard}, {0.62, &View::FlipCard}}, {1.1}, 1.1);
  end = addTimeline({{0, &View::RemoveCard}, {0.05, &View::RemoveChest}, {0.3, &View::DealCards}, {1.51, &View::Leave}},
                    {1.5}, 2);
}

void GachaOpenBoxView::Destroyed() { GameServices::GetService<SignalDispatcher>().Dispatch<OnCloseGachaOpenBoxView>(); }

Task<> GachaOpenBoxView::OpenBox(GachaOpenBoxSignal signal) {
  try {
    co_await PlaySequence(signal);
  } catch (const std::exception& error) {
    KvDebug::LogError(Format("[GachaOpenBoxView] The reveal of {0} failed: {1}", signal.Config.id, error.what()));
  }
  Announce(signal.gachaRewards);
  System<Scenes>().UnloadSceneOf(GetObject());
}

Task<> GachaOpenBoxView::PlaySequence(GachaOpenBoxSignal signal) {
  rewards = ReadRewards(signal.gachaRewards);
  asset = signal.Config.asset;
  chest->Show(asset);
  Localize(*title, signal.Config.nameKey);
  co_await Play(begin);
  while (nextReward < rewards.size() && !skipsToEnd) co_await Play(middle);
  skipsToEnd = false;
  co_await Play(end);
}

Task<> GachaOpenBoxView::Play(Ref<Timeline> timeline) {
  current = timeline;
  timeline->Play();
  co_await Until([&] { return timeline->IsDone() || skipsToEnd; });
  timeline->Stop();
}

void GachaOpenBoxView::HandleBackKey() {
  if (!isWaiting && current != end) skipsToEnd = true;
}

void GachaOpenBoxView::SetWaiting(bool waits) {
  isWaiting = waits;
  hint->GetObject().Get<Animator>()->SetTrigger(waits ? "Wait" : "Hidden");
  chest->SetRattling(waits && nextReward == 0);
}

void GachaOpenBoxView::Fall() {
  PlayChestSound(asset, "fall");
  chest->GetObject().SetActive(true);
  chest->Fall();
}

void GachaOpenBoxView::Open() {
  PlayChestSound(asset, "open");
  chest->Open();
}

void GachaOpenBoxView::ShineLight() {
  TweenTo(*this, *rays, &Widget::Alpha, 1, 0.35);
  TweenTo(*this, *beam, &Widget::Alpha, 1, 0.15);
  PlayBurst(*chest->inside, "Particles/spark", Bursts::Sparks);
}

void GachaOpenBoxView::ShowNextCard() {
  if (nextReward == rewards.size()) return;
  chest->Kick();
  card = AddGachaRewardCard(*chest->inside, rewards[nextReward++]).At(Anchor::Center, CardPlace);
  card->Rise(CardPlace * -1);
  CountCardsLeft();
  if (!card->isPrecious) return;
  // Its light gives it away, and it takes its time.
  current->SetSpeed(0.5);
  TweenTo(*this, *rays, &Image::Style, &PictureStyle::tint, card->shade.Top, 0.3);
  TweenShake(*this, card->back->GetObject(), 1.1, {14, 8}, 16);
}

void GachaOpenBoxView::CountCardsLeft() {
  const size_t left = rewards.size() - nextReward;
  cardsLeft->SetText(std::to_string(left));
  cardsLeft->GetObject().Parent()->SetActive(left > 0);
}

void GachaOpenBoxView::FlipCard() {
  if (!card) return;
  current->SetSpeed(1);
  PlaySound("sfx_gacha_reveal_prize");
  card->Flip();
  TweenTo(*this, *rays, &Image::Style, &PictureStyle::tint, card->shade.Top, 0.25);
  PlayBurst(*card, "Particles/spark", Bursts::Sparks);
  if (card->isPrecious) PlayBurst(*stage, "Particles/confetti", Bursts::Confetti).At(Anchor::Center);
}

void GachaOpenBoxView::RemoveCard() {
  if (card) card->Leave();
  card = {};
}

void GachaOpenBoxView::RemoveChest() {
  TweenTo(*this, *rays, &Widget::Alpha, 0.5f, 0.3);
  beam->GetObject().SetActive(false);
  TweenTo(*this, chest->GetObject(), &Object::Motion, &Pose::Offset, {0, -1100}, 0.3).SetEase(Ease::InBack);
}

void GachaOpenBoxView::DealCards() {
  TweenTo(*this, *title, &Widget::Alpha, 1, 0.3);
  for (size_t i = 0; i < rewards.size(); ++i) {
    const GridPlace place = PlaceInGrid(i, rewards.size());
    GachaRewardCard& next = AddGachaRewardCard(*earningGrid, rewards[i]).At(Anchor::Center, place.center);
    next.back->GetObject().SetActive(false);
    next.face->GetObject().SetActive(true);
    dealt.emplace_back(next);
    Object& object = next.GetObject();
    object.Scale = {0, 0, 1};
    TweenTo(*this, object, &Object::Scale, {place.scale, place.scale, 1}, 0.35)
        .SetEase(Ease::OutBack)
        .Delay(0.1 * static_cast<double>(i))
        .OnStart([] { PlaySound("sfx_prize_drop"); });
  }
}

// Coins and gems fly to their counters, which then run up.
void GachaOpenBoxView::Leave() {
  for (const Ref<Widget>& each : {darkness, Ref<Widget>(*rays), Ref<Widget>(*title)})
    TweenTo(*this, *each, &Widget::Alpha, 0, 0.3);
  for (size_t i = 0; i < dealt.size(); ++i) {
    Object& object = dealt[i]->GetObject();
    const Ref<AnimatedUICounter> counter = CounterOf(rewards[i]);
    if (!counter) {
      TweenTo(*this, *dealt[i], &Widget::Alpha, 0, 0.3);
      continue;
    }
    const Vector2 way = counter->text->ScreenPosition() - dealt[i]->ScreenPosition();
    TweenTo(*this, object, &Object::Position, object.Position + Vector3{way.x, way.y}, 0.45).SetEase(Ease::InBack);
    TweenTo(*this, object, &Object::Scale, {0.08f, 0.08f, 1}, 0.45).SetEase(Ease::InQuad);
  }
}

// A small card in the corner of the chest, with a number.
static Label& AddCardsLeft(LootBox& chest) {
  Box& card = AddWidget<Box>(*chest.front, "CardsLeft").At(Anchor::LowerRight, {-70, 40}).Sized(104, 142);
  card.Style = Theme::Surface(RarityStyleOf(RarityTypes::Epic).Shade, 18, 6, 10);
  card.Style.borderColor = Theme::Amber.Bottom;
  card.GetObject().Rotation = -9;
  card.GetObject().SetActive(false);
  return AddOutlinedText(card, "Number", "", Theme::Title).Filling();
}

void BuildGachaOpen(Object& root) {
  auto& view = root.Add<GachaOpenBoxView>();
  Widget& all = root.Add<Widget>().Filling();
  all.CatchesTaps = true;
  all.Alpha = 0;
  TweenTo(view, all, &Widget::Alpha, 1, 0.25);
  Box& darkness = AddWidget<Box>(root, "Darkness").Filling(-60);
  darkness.Style = {.top = Theme::Dusk.Bottom, .bottom = Theme::Dusk.Edge, .borderColor = {}};
  darkness.Alpha = 0.97f;
  view.darkness = darkness;

  Widget& stage = AddWidget<Widget>(root, "Stage").Filling();
  view.stage = stage;
  view.rays = AddTurningRays(stage, 1900).At(Anchor::Center, {0, 230});
  view.rays->Alpha = 0;
  LootBox& chest = AddLootBox(stage, "Chest").At(Anchor::Center, ChestPlace).Sized(ChestSize, ChestSize);
  chest.GetObject().SetActive(false);
  view.chest = chest;
  view.beam = AddImage(*chest.inside, "Beam", "Gacha/beam").At(Anchor::Center, {0, 430}).Sized(1200, 880);
  view.beam->Style.keepsAspect = false;
  view.beam->Alpha = 0;
  view.cardsLeft = AddCardsLeft(chest);
  view.earningGrid = AddWidget<Widget>(stage, "Grid").Filling();
  view.title = AddOutlinedText(stage, "Title", "", Theme::Huge).Across(Anchor::Top, 130, Theme::Margin, -140);
  view.title->Alpha = 0;
  Label& hint = AddOutlinedText(root, "Hint", Localized("GachaTap"), Theme::Title).Across(Anchor::Bottom, 90, 0, 90);
  hint.GetObject().Add<Animator>(HintMotion);
  hint.GetObject().Motion.Opacity = 0;
  view.hint = hint;
}

}  // namespace Gavelon
