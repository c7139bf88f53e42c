#include "game/startup/screens/LoadingBar.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "framework/services/localization/Localize.h"

namespace Gavelon {
namespace {

constexpr float AppStartShare = 0.4f;

// Outlives the scenes of the app's start.
struct AppStartProgress {
  static constexpr bool IsSystem = true;

  float Shown = 0;
};

void AddTruck(Slider& bar) {
  Image& truck = AddImage(bar, "Truck", "Logo/truck").At(Anchor::UpperLeft, {0, -22}).Sized(170, 170);
  truck.Pivot = Anchor::Bottom;
  bar.Changed.Listen(truck, [&truck](float value) { truck.AnchorMin.x = truck.AnchorMax.x = value; });
}

}  // namespace

void LoadingBar::Update() {
  constexpr float glide = 2, creep = 0.03f;  // per second: in bar lengths, and as a share of the rest of the phase
  const bool isAppStart = phase == Phase::AppStart;
  const float start = isAppStart ? 0 : AppStartShare, end = isAppStart ? AppStartShare : 1;
  float& shared = System<AppStartProgress>().Shown;
  const float seconds = static_cast<float>(System<Clock>().Delta()), shown = std::max(Bar->Value(), shared);
  const float glided = std::min(std::lerp(start, end, Reached), shown + glide * seconds);
  Bar->SetValue(std::max(glided, shown + (end - shown) * creep * seconds));
  if (isAppStart) shared = Bar->Value();
}

LoadingBar& AddLoadingBar(WidgetParent root, LoadingBar::Phase phase) {
  Widget& indicator = AddWidget<Widget>(root, "LoadingIndicator").At(Anchor::Bottom, {0, 110}).Sized(960, 200);
  auto& loading = indicator.GetObject().Add<LoadingBar>(phase);
  loading.Message = AddOutlinedText(indicator, "Message", Localized("LoadingMessageSplash"), Theme::Body)
                        .Across(Anchor::Bottom, 120, Theme::Gap);
  Slider& bar = AddProgressBar(indicator, "Progress").Across(Anchor::Top, 56, 70, -20);
  bar.Track = Theme::Inset({Theme::Night.Edge, Theme::Night.Bottom, Theme::Kraft.Edge}, 28, 4);
  AddTruck(bar);
  bar.SetValue(System<AppStartProgress>().Shown);
  loading.Bar = bar;
  return loading;
}

}  // namespace Gavelon
