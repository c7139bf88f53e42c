/*
 * Plays the award of trophies as one coroutine: the group with the amount fades in and pops, then
 * the icons fly off while the group fades out, and a burst at the destination ends it.
 * AddTrophiesAnimation() builds the group hidden and sets the references that Play() needs. The
 * fades and the icons are tweens, which Play() awaits at different points so that they can
 * overlap.
 */
#include "game/progression/milestones/screens/TrophiesAnimationUI.h"

#include <algorithm>

#include "engine/core/Waits.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "game/core/screens/TurningRays.h"
#include "game/progression/milestones/screens/ObjectToHudAnimationUI.h"

namespace Gavelon {
namespace {

constexpr BurstStyle Glints{.count = 12, .size = 84, .speed = 1100, .drag = 6, .spin = 160, .lifetime = 0.6f};

// Rest has no moves. Pop lasts half a second and goes back to Rest by itself, so each Play() can
// trigger it again.
const AnimatorController GroupMotion{
    .States = {{.Name = "Rest"},
               {.Name = "Pop", .Length = 0.5, .Next = "Rest", .Moves = {ScaleFrom(1.35f, 1, Ease::OutBounce)}}}};

// Quicker than the defaults, because the player waits for it after every match.
ObjectToHudAnimationUI& AddFlyingTrophy(Widget& parent) {
  auto& icon = AddImage(parent, "FlyingTrophy", "trophy").Sized(150, 150).GetObject().Add<ObjectToHudAnimationUI>();
  icon.fadeInDelay = 0;
  icon.fadeInTime = icon.fadeOutTime = 0.12;
  icon.jumpDuration = 0.7;
  icon.transitionToHudDelay = 0.05;
  icon.transitionToHudTime = 0.5;
  return icon;
}

}  // namespace

Task<> TrophiesAnimationUI::Play(int trophies) {
  co_await Seconds(0.3);
  co_await ShowGroupTrophies(trophies);
  KvApp::Audio().PlaySound("sfx_xp_earned");
  // Without an animator the pause is skipped too. With one, the second leaves the amount at rest
  // for half a second after the pop.
  if (trophyShowAnimator) {
    trophyShowAnimator->SetTrigger("Pop");
    co_await Seconds(1);
  }
  // Not awaited yet, so that the group's fade doesn't have to wait for the last icon. The icons
  // take their start from the group here, while it is still active.
  const Tween icons = ShowTrophiesAnimation(trophies);
  co_await HideGroupTrophies();
  co_await Seconds(1);
  co_await icons;
  groupTrophies->GetObject().SetActive(false);
  KvApp::Audio().PlaySound("sfx_xp_collect");
  PlayBurst(*destination, "Particles/spark", Glints);
}

Tween TrophiesAnimationUI::ShowGroupTrophies(int trophies) {
  groupTrophies->GetObject().SetActive(true);
  amountTxt->SetValue(trophies);
  return FadeGroupTo(1);
}

Tween TrophiesAnimationUI::FadeGroupTo(float alpha) {
  // InBack first moves away from its goal. A fade from 0 to 1 dips below 0, and one from 1 to 0
  // rises above 1, so the value is clamped.
  const auto fade = [this](float value) { groupTrophies->Alpha = std::clamp(value, 0.0f, 1.0f); };
  return TweenValue(*this, groupTrophies->Alpha, alpha, fadeAnimationTime, fade).SetEase(Ease::InBack);
}

Tween TrophiesAnimationUI::ShowTrophiesAnimation(int amount) {
  Sequence all(*this);
  // 25 trophies give 10 icons and 4 give 4. Zero or less gives none, and the sequence stays empty.
  for (int i = 0; i < std::min(amount, MostIcons); ++i) {
    ObjectToHudAnimationUI& icon = AddFlyingTrophy(*this);
    icon.SetupPositions(MiddleOf(*groupTrophies), MiddleOf(*destination));
    // Inserted at a time of its own instead of appended, so the flights overlap. A draw of 0.5
    // starts an icon after 0.3 * 0.5 = 0.15 seconds.
    all.Insert(delayBetweenTrophies * random.Float(), icon.Play(random));
  }
  return all;
}

// As the position of a child that is anchored to the centre.
Vector2 TrophiesAnimationUI::MiddleOf(const Widget& widget) const {
  // If the centre of this widget is (540, 960), a widget whose centre is at (900, 100) gives (360,
  // -860).
  return FromScreen(widget.ScreenBounds().Center()) - Bounds().Center();
}

TrophiesAnimationUI& AddTrophiesAnimation(Object& root, Widget& destination) {
  auto& animation = AddWidget<TrophiesAnimationUI>(root, "TrophiesAnimation").Filling();
  animation.BlocksTaps = false;
  animation.LiftedTo = Layer::Panel;  // a sale plays it over the pawn shop
  animation.Order = 100;
  animation.destination = destination;
  animation.fadeAnimationTime = 0.35;

  Widget& group = AddWidget<Widget>(animation, "EarnedTrophies").Sized(360, 360);
  AddImage(group, "Shade", "Milestones/shade").Sized(1080, 1080);
  AddTurningRays(group, 900);
  AddImage(group, "Trophy", "trophy").Filling();
  animation.amountTxt = group.GetObject().Add<AnimatedUICounter>();
  animation.amountTxt->text = AddOutlinedText(group, "Amount", "").At(Anchor::Bottom, {0, -130}).Sized(600, 150);
  animation.amountTxt->format = "+{VALUE}";
  animation.trophyShowAnimator = group.GetObject().Add<Animator>(GroupMotion);
  animation.groupTrophies = group;
  // The first fade starts from this value. Play() leaves the group in the same state, transparent
  // and inactive, so it can run again.
  group.Alpha = 0;
  group.GetObject().SetActive(false);
  return animation;
}

}  // namespace Gavelon
