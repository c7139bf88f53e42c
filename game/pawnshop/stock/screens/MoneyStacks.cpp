#include "game/pawnshop/stock/screens/MoneyStacks.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numeric>

#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"

namespace Gavelon {
namespace {

constexpr double StartInterval = 0.06, FlightSeconds = 0.15, FallSeconds = 0.2, SecondsOnScreen = 1;
constexpr float PileDistance = 250, LayerHeight = 44, FlightHeight = 900;

const AnimatorController BackgroundMotion{.States = {{.Name = "Off", .Length = 0.35, .Moves = {FadeTo(0)}},
                                                     {.Name = "On", .Length = 0.3, .Moves = {FadeTo(1)}}}};

}  // namespace

int BundleCountOf(int money) { return static_cast<int>(std::ceil(std::sqrt(std::max(0, money) / 25.0))); }

std::vector<int> PilesOf(int bundles, const std::vector<float>& proportions) {
  const float sum = std::accumulate(proportions.begin(), proportions.end(), 0.0f);
  std::vector<int> piles;
  for (int pile = 0; pile < std::ssize(proportions); ++pile) {
    const auto quota = std::lround(static_cast<float>(bundles) * proportions[pile] / sum);
    piles.insert(piles.end(), static_cast<std::size_t>(quota), pile);
  }
  piles.resize(static_cast<std::size_t>(bundles));  // what rounding has left goes to the first pile
  return piles;
}

std::vector<int> CountByValue(int money, std::vector<int> values) {
  std::ranges::sort(values, std::greater());
  for (int& value : values) {
    const int count = money / value;
    money %= value;
    value = count;
  }
  return values;
}

void MoneyStacksCanvasController::ResetMoney(int moneyValue) {
  stacksRoot->GetObject().DestroyChildren();
  const std::vector<int> piles = PilesOf(BundleCountOf(moneyValue), pileProportions);
  std::vector<int> layers(pileProportions.size());
  const int count = static_cast<int>(piles.size());
  for (int i = 0; i < count; ++i) AddBundle(i, count, piles[i], layers[piles[i]]++);
  animator->SetTrigger("On");
  valueCounter->Init(0);
  valueCounter->UpdateValue(moneyValue);
  hiding.Stop();
  hiding = HideAfter(SecondsOnScreen + StartInterval * (2 * count + 1));
}

Task<> MoneyStacksCanvasController::HideAfter(double seconds) {
  co_await Seconds(seconds);
  animator->SetTrigger("Off");
}

// The last bundle to arrive is the first to leave.
void MoneyStacksCanvasController::AddBundle(int index, int count, int pile, int layer) {
  Image& bundle = AddImage(*stacksRoot, "Bundle", "Pawnshop/banknotes").Sized(230, 230);
  const float middle = static_cast<float>(pileProportions.size() - 1) / 2;
  const Vector3 place{(static_cast<float>(pile) - middle) * PileDistance, static_cast<float>(layer) * LayerHeight};
  const double arrives = StartInterval * (index + 1);
  const double leaves = SecondsOnScreen + StartInterval * (2 * count + 1 - index);
  Object& object = bundle.GetObject();
  object.Position = {place.x, FlightHeight};
  bundle.Alpha = 0;
  TweenTo(*this, bundle, &Widget::Alpha, 1, FlightSeconds).Delay(arrives);
  TweenTo(*this, object, &Object::Position, place, FlightSeconds + FallSeconds).SetEase(Ease::OutBounce).Delay(arrives);
  TweenTo(*this, object, &Object::Position, {0, -FlightHeight}, FlightSeconds).SetEase(Ease::InQuad).Delay(leaves);
  TweenTo(*this, bundle, &Widget::Alpha, 0, FlightSeconds).Delay(leaves);
}

MoneyStacksCanvasController& AddMoneyStacks(WidgetParent root) {
  Widget& view = AddWidget<Widget>(root, "MoneyStacks").Filling();
  view.BlocksTaps = false;
  auto& stacks = view.GetObject().Add<MoneyStacksCanvasController>();
  Widget& background = AddWidget<Widget>(view, "Glow").Filling();
  AddImage(background, "Rays", "Popups/glow").Sized(1000, 1000);
  stacks.animator = background.GetObject().Add<Animator>(BackgroundMotion);
  stacks.valueCounter = background.GetObject().Add<AnimatedUICounter>();
  stacks.valueCounter->text = AddOutlinedText(background, "Value", "").At(Anchor::Center, {0, -260}).Sized(900, 150);
  stacks.valueCounter->format = "$ {VALUE}";
  stacks.stacksRoot = AddWidget<Widget>(view, "Stacks");
  return stacks;
}

}  // namespace Gavelon
