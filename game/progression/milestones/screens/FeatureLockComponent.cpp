#include "game/progression/milestones/screens/FeatureLockComponent.h"

#include "engine/core/Waits.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/localization/Localize.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

namespace {

constexpr double UnlockSeconds = 1.9;

const AnimatorController LockMotion{
    .States = {
        {.Name = "Locked"},
        {.Name = "Unlock",
         .Length = 0.9,
         .Next = "Burst",
         .Moves = {ShakeX(12).Of("Padlock"), ScaleTo(1.4f).Of("Padlock"), FadeTo(0, Ease::OutQuad).Of("Level")}},
        {.Name = "Burst", .Length = 0.7, .Moves = {SlideYTo(90).Of("Padlock"), RotateTo(-35).Of("Padlock"), FadeTo(0)}},
    }};

}  // namespace

void FeatureLockComponent::SetFeatureStringKey(std::string key) {
  if (isInitialized) return;
  featureStringKey = std::move(key);
  if (IsActive()) InitializeComponent();
}

void FeatureLockComponent::InitializeComponent() {
  if (featureStringKey.empty() || std::exchange(isInitialized, true)) return;
  auto& milestones = GameServices::GetService<MilestoneProgressionModel>();
  const int level = milestones.GetLevelUnlock(featureStringKey);
  const bool isUnlocked = milestones.IsUnlocked(featureStringKey);
  if (level == 0 || (isUnlocked && milestones.GetHasShownUnlock(featureStringKey))) return DestroyMe();

  Localize(*unlockLevelText, "UnlockFeatureOnLevel", level);
  if (featureIcon) featureIcon->Style.tint = customColor;
  button->Clicked.Listen(*this, [this] { AnimateShake(); });
  if (isUnlocked) AnimateUnlock();
}

void FeatureLockComponent::AnimateShake() {
  shakeAnimation.Restart();  // returns the lock to its place
  shakeAnimation.Kill();
  shakeAnimation = TweenShake(*this, GetObject(), shakeDuration, shakeAxis, vibrato);
  KvApp::Audio().PlaySound("sfx_generic_locked");
}

Task<> FeatureLockComponent::AnimateUnlock() {
  button->BlocksTaps = false;  // the feature is open already
  unlockAnimation->SetTrigger("Unlock");
  unlockAnimation->StateBegan.Listen(*this, [this](const std::string& state) {
    if (state == "Burst") PlayBurst(*this, "Particles/spark", Bursts::Sparks);
  });
  KvApp::Audio().PlaySound("sfx_generic_unlock");
  if (featureIcon) TweenTo(*this, *featureIcon, &Image::Style, &PictureStyle::tint, {1, 1, 1, 1}, 0.5);
  co_await Seconds(UnlockSeconds);
  GameServices::GetService<MilestoneProgressionModel>().SetHasShownUnlock(featureStringKey);
  DestroyMe();
}

void FeatureLockComponent::DestroyMe() {
  GetObject().SetActive(false);  // or it could be drawn once more
  GetObject().Destroy();
}

static void AddVeil(Widget& cover, const Widget& feature) {
  const auto* face = feature.GetObject().Get<Button>();
  const float radius = face && face->Face.radius > 0 ? face->Face.radius : Theme::CardRadius;
  const Color veil = Theme::Hex(0x150B14, 0.5f);
  AddWidget<Box>(cover, "Veil").Filling().Style = {.top = veil, .bottom = veil, .radius = radius, .borderColor = {}};
}

FeatureLockComponent& AddFeatureLock(Widget& feature, std::string key) {
  Button& button = AddWidget<Button>(feature, "FeatureLock").Filling();
  button.IgnoresLayout = true;
  Widget& cover = AddWidget<Widget>(button, "Cover").Filling();
  AddVeil(cover, feature);
  AddImage(cover, "Padlock", "scenery/padlock").At(Anchor::Center, {0, 32}).Sized(88, 88);
  // The plate hides the feature's own caption.
  Box& plate = AddWidget<Box>(cover, "Level").Across(Anchor::Bottom, 72);
  plate.Style = Theme::Surface(Theme::Night, 20, 3);
  plate.Style.shine = 0;
  Label& level = AddText(plate, "Text", "", 28, Theme::Cream).Filling(5);
  level.Style.weight = FontWeight::Bold;

  auto& lock = button.GetObject().Add<FeatureLockComponent>();
  lock.featureStringKey = std::move(key);
  lock.unlockLevelText = level;
  lock.unlockAnimation = cover.GetObject().Add<Animator>(LockMotion);
  lock.button = button;
  return lock;
}

}  // namespace Gavelon
