#include "game/progression/milestones/screens/MilestonesTrophiesBarUI.h"

#include <cmath>

#include "engine/core/Waits.h"
#include "engine/data/Format.h"
#include "engine/motion/Tween.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/core/api/RequestFailure.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {
namespace {

constexpr double PopSeconds = 0.6;

const AnimatorController StarMotion{.States = {{.Name = "Star_Rest"},
                                               {.Name = "Pop",
                                                .Length = PopSeconds,
                                                .Next = "Star_Rest",
                                                .Moves = {ScaleFrom(2, 1, Ease::OutBounce), Flash(Theme::Cream)}}}};

const MilestoneRepository& Records() { return GameServices::GetService<MilestoneRepository>(); }

}  // namespace

void MilestonesTrophiesBarUI::Started() {
  auto& dispatcher = GameServices::GetService<SignalDispatcher>();
  dispatcher.AddListener<OnUpdateProgression>(*this, [this] { Init(); });
  dispatcher.AddListener<OnCurrencyModelDaoSignal>(*this, [this] { Init(); });
  Init();
}

Task<> MilestonesTrophiesBarUI::Init() {
  if (const auto standing = co_await ReadStanding()) Show(*standing);
}

Task<> MilestonesTrophiesBarUI::Refresh() {
  if (!GetObject().IsActive()) co_return;
  if (const auto standing = co_await ReadStanding()) ShowTrophies(standing->Level, static_cast<float>(standing->From));
}

Task<std::optional<TrophyStep>> MilestonesTrophiesBarUI::ReadStanding() {
  try {
    co_return StandingBefore(Records(),
                             co_await GameServices::GetService<MilestoneProgressionModel>().GetPendingGain());
  } catch (const RequestFailureException&) {
    co_return std::nullopt;  // the currency model has reported the failure
  }
}

void MilestonesTrophiesBarUI::Show(const TrophyStep& standing) {
  ShowLevel(standing.Level);
  ShowTrophies(standing.Level, static_cast<float>(standing.From));
}

Task<> MilestonesTrophiesBarUI::UpdateBar(TrophyStep step) {
  co_await TweenValue(*this, static_cast<float>(step.From), static_cast<float>(step.To), sliderUpdateTime,
                      [this, level = step.Level](float trophies) { ShowTrophies(level, trophies); });
  if (step.Reached) co_await AnimateLevelUp(LevelRangeOf(Records(), step.Level.Rank + 1));
}

Task<> MilestonesTrophiesBarUI::AnimateLevelUp(LevelRange level) {
  ShowLevel(level);
  levelUpAnimator->SetTrigger("Pop");
  PlayBurst(*star, "Particles/spark", Bursts::Sparks);
  co_await Seconds(PopSeconds);  // not the animator's state: it would never come while the bar is hidden
  ShowTrophies(level, static_cast<float>(level.Start));
}

void MilestonesTrophiesBarUI::ShowLevel(const LevelRange& level) {
  if (level.IsLast)
    Localize(*star->number, "Level_Max_Star");
  else
    star->number->SetText(Format("{0}", level.Rank + 1));
}

void MilestonesTrophiesBarUI::ShowTrophies(const LevelRange& level, float trophies) {
  trophiesSlider->SetValue(level.FillAt(trophies));
  sliderTxt->SetText(level.IsLast ? "" : Format("{0} / {1}", static_cast<int>(std::lround(trophies)), level.End));
}

MilestonesTrophiesBarUI& AddTrophyBar(WidgetParent parent, std::string name) {
  auto& bar = AddWidget<MilestonesTrophiesBarUI>(parent, std::move(name)).Sized(640, TrophyBarHeight);
  Slider& slider = AddProgressBar(bar, "Progress").Across(Anchor::Center, 64, 76);
  slider.GetObject().Position.x = 26;  // the star is wider than the trophy
  slider.Track = Theme::Inset({Theme::Night.Edge, Theme::Night.Top, Theme::Amber.Edge}, 32, 3);
  slider.Fill = Theme::Surface(Theme::Amber, 26);
  bar.trophiesSlider = slider;
  bar.sliderTxt = AddOutlinedText(slider, "Trophies", "", Theme::Body).Across(Anchor::Center, 60, 44);
  bar.sliderTxt->Style.wraps = false;
  bar.trophyIcon = AddImage(bar, "Trophy", "trophy").At(Anchor::Right).Sized(96, 96);
  bar.star = AddLevelStar(bar, TrophyBarHeight).At(Anchor::Left);
  bar.star->Pivot = Anchor::Center;  // it pops about its middle
  bar.star->GetObject().Position = {TrophyBarHeight / 2, 4, 0};
  bar.levelUpAnimator = bar.star->GetObject().Add<Animator>(StarMotion);
  return bar;
}

}  // namespace Gavelon
