#include "game/auction/powers/screens/PowerHud.h"

#include "engine/ui/ParticleBurst.h"
#include "framework/services/localization/Localize.h"
#include "game/auction/match/screens/HudLayout.h"
#include "game/auction/powers/screens/PlayerUIPowersController.h"
#include "game/auction/powers/screens/PowerView.h"

namespace Gavelon {

namespace {

AnimatorState Intro(std::string trigger, Color color) {
  return {.Name = std::move(trigger),
          .Length = 1.25,
          .Next = "Hidden",
          .Moves = {FadeFrom(1, 0, Ease::InCirc), ScaleFrom(0.2f, 1, Ease::OutBack), Flash(color, 1)}};
}
const AnimatorController IntroMotion{.States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
                                                Intro("StartCalculator", Theme::Teal.Top),
                                                Intro("StartBidBoom", Theme::Brick.Top)}};

const AnimatorController LineMotion{
    .States = {{.Name = "Hidden", .Moves = {FadeTo(0)}},
               {.Name = "Show", .Length = Theme::Smooth, .Moves = {FadeFrom(1), ScaleFrom(0.6f)}},
               {.Name = "Hide", .Length = Theme::Quick, .Moves = {FadeTo(0)}}}};

const AnimatorController ShakeMotion{
    .States = {{.Name = "Rest"}, {.Name = "Shake", .Length = 0.5, .Next = "Rest", .Moves = {ShakeX(30), ShakeY(14)}}}};

const AnimatorController WreckMotion{
    .States = {{.Name = "Whole", .Moves = {FadeTo(0)}},
               {.Name = "Destroy", .Length = 0.4, .Moves = {FadeFrom(1), ScaleFrom(1.2f)}},
               {.Name = "Regen", .Length = Theme::Quick, .Moves = {FadeTo(0)}}}};

PowerView::MessageLine AddLine(Widget& banner, float textSize, const Theme::Shade& shade) {
  AddWidget<Box>(banner, "Plate").Filling().Style = Theme::Surface(shade, Theme::CardRadius, 5, 10);
  Label& text = AddOutlinedText(banner, "Text", "", textSize).Filling().Sized(-Theme::Margin, -2 * Theme::Tight);
  return {banner.GetObject().Add<Animator>(LineMotion), text};
}

void AddFeedback(PowerView& view) {
  Widget& feedback = AddWidget<Widget>(view, "Feedback").Filling();
  feedback.Order = PlayerUIPowersController::FeedbackOrder;
  view.feedback = feedback;
  Image& rays = AddImage(feedback, "Intro", "Powers/flare").At(Anchor::Center, {0, 140}).Sized(760, 760);
  view.Center = rays;
  view.FXIntroAnimation = rays.GetObject().Add<Animator>(IntroMotion);

  Widget& who = AddWidget<Widget>(feedback, "PowerInfo").At(Anchor::Center, {0, -130}).Sized(860, 116);
  view.powerInfo = AddLine(who, Theme::Heading, Theme::Night);
  view.powerInfo.text->Style.hasTags = false;  // it has the players' names
  Widget& value = AddWidget<Widget>(feedback, "PriceInfo").At(Anchor::Bottom, {0, HudLayout::BottomHeight});
  view.priceInfo = AddLine(value.Sized(760, 124), Theme::Title, Theme::Teal);
}

Button& AddTouchArea(PowerView& view) {
  Button& area = AddWidget<Button>(view, "CancelPower").Filling();
  area.Order = PlayerUIPowersController::TouchAreaOrder;
  // Larger than the screen, because another player's bomb may shake the HUD.
  AddWidget<Box>(area, "Veil").Filling(-Theme::Margin).Style = {
      .top = Theme::Hex(0x150B14, 0.3f), .bottom = Theme::Dim, .borderColor = {}};
  area.GetObject().SetActive(false);
  return area;
}

// While it can be seen, it takes the taps that the room would refuse.
Animator& AddWreck(Button& bidButton) {
  Button& wreck = AddWidget<Button>(bidButton, "Wreck").Filling();
  BoxStyle& face = AddWidget<Box>(wreck, "Face").Filling().Style;
  face = Theme::Surface(Theme::Night, bidButton.Face.radius, 6);
  face.depth = bidButton.Depth;
  AddImage(wreck, "Cracks", "Powers/cracks").Filling(6).Style.keepsAspect = false;
  AddOutlinedText(wreck, "Boomed", Localized("PowerBidButtonBroken"), Theme::Title).Filling(Theme::Gap);
  auto& animator = wreck.GetObject().Add<Animator>(WreckMotion);
  animator.StateBegan.Listen(wreck, [&wreck](const std::string& state) {
    if (state == "Destroy") PlayBurst(wreck, "Powers/shard", Bursts::Fountain);
  });
  return animator;
}

}  // namespace

void AddPowerView(Object& hudRoot, Button& bidButton) {
  auto& view = hudRoot.AddChild("PowerView").Add<PowerView>();
  view.StopPowerSelectionTouchArea = AddTouchArea(view);
  AddFeedback(view);
  view.auctionUIAnimator = hudRoot.Add<Animator>(ShakeMotion);
  view.bidButtonEffectAnimator = AddWreck(bidButton);
}

}  // namespace Gavelon
