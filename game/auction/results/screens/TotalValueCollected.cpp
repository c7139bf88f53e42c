#include "game/auction/results/screens/TotalValueCollected.h"

#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/auction/results/CollectedItem.h"

namespace Gavelon {

static const AnimatorController TotalMotion{
    .States = {{.Name = "Rest"}, {.Name = "Pop", .Length = 0.35, .Next = "Rest", .Moves = {ScaleFrom(1.18f)}}}};

void TotalValueCollected::Enabled() {
  GameServices::GetService<SignalDispatcher>().AddListener<OnCollectItemSignal>(
      whileEnabled, [this](const OnCollectItemSignal& signal) { OnItemCollect(signal); });
}

void TotalValueCollected::OnItemCollect(const OnCollectItemSignal& signal) {
  const auto item = Appraise(signal.Item);
  if (!item) return;
  totalValueCollected += item->Price;
  counter->UpdateValue(totalValueCollected);
  animator->SetTrigger("Pop");
}

Widget& AddTotalValueCollected(WidgetParent parent, std::string name) {
  Box& pill = AddWidget<Box>(parent, std::move(name)).Sized(600, 132);
  pill.Style = Theme::Surface({Theme::Night.Top, Theme::Night.Bottom, Theme::Amber.Bottom}, 66, 6, 16);
  auto& total = pill.GetObject().Add<TotalValueCollected>();
  total.animator = pill.GetObject().Add<Animator>(TotalMotion);
  total.counter = pill.GetObject().Add<AnimatedUICounter>();
  total.counter->text = AddText(pill, "Amount", "", 80, Theme::Gold).At(Anchor::Right, {-36, 0}).Sized(440, 112);
  total.counter->text->Style.weight = FontWeight::Bold;
  total.counter->text->Style.wraps = false;
  total.counter->format = "$ {VALUE}.00";
  total.counter->transitionDuration = 0.5;
  total.counter->Init(0);
  AddImage(pill, "Icon", "coin").At(Anchor::Left, {-24, 0}).Sized(156, 156);
  return pill;
}

}  // namespace Gavelon
