#include "game/pawnshop/stock/screens/ClaimAnimView.h"

#include "engine/core/Waits.h"
#include "engine/ui/ParticleBurst.h"

namespace Gavelon {
namespace {

constexpr double SecondsBeforeCount = 0.2, SecondsShown = 1.2, ExitSeconds = 0.5;

const AnimatorController ClaimMotion{.States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
                                                {.Name = "MoneyOnly",
                                                 .Length = 0.3,
                                                 .Moves = {FadeTo(1), SlideYFrom(0).Of("Amount"),
                                                           ScaleFrom(0.3f).Of("Amount"), ScaleFrom(0.5f).Of("Glow")}},
                                                {.Name = "Exit",
                                                 .Length = ExitSeconds,
                                                 .Next = "Hidden",
                                                 .Moves = {FadeTo(0), SlideYTo(260, Ease::InBack).Of("Amount")}}}};

}  // namespace

Task<> ClaimAnimView::Play(int sc) {
  ++plays;
  scValue->Init(0);
  view->SetActive(true);
  animator->SetTrigger("MoneyOnly");
  PlayBurst(*view->FindChild("Amount"), "Particles/note", Bursts::Flutter);
  co_await Seconds(SecondsBeforeCount);
  scValue->UpdateValue(sc);
  co_await Seconds(SecondsShown);
  if (plays == 1) animator->SetTrigger("Exit");
  co_await Seconds(ExitSeconds);
  if (--plays == 0) view->SetActive(false);
}

ClaimAnimView& AddClaimAnimView(WidgetParent root) {
  Widget& place = AddWidget<Widget>(root, "ClaimAnim").Filling();
  Widget& view = AddWidget<Widget>(place, "View").Filling();
  view.BlocksTaps = false;
  Box& dim = AddWidget<Box>(view, "Dim").Filling();
  dim.Style = {.top = Theme::Dim, .bottom = Theme::Dim, .borderColor = {}};
  AddImage(view, "Glow", "Popups/glow").Sized(1100, 1100).Alpha = 0.7f;
  Label& amount = AddOutlinedText(view, "Amount", "", 1.5f * Theme::Huge).Across(Anchor::Center, 240, Theme::Margin);
  amount.Style.color = Theme::Gold;

  auto& claim = place.GetObject().Add<ClaimAnimView>();
  claim.view = view.GetObject();
  claim.animator = view.GetObject().Add<Animator>(ClaimMotion);
  claim.scValue = view.GetObject().Add<AnimatedUICounter>();
  claim.scValue->text = amount;
  claim.scValue->format = "$ {VALUE}";
  claim.scValue->transitionDuration = 1;
  claim.scValue->transitionEase = Ease::Linear;
  view.GetObject().SetActive(false);
  return claim;
}

}  // namespace Gavelon
