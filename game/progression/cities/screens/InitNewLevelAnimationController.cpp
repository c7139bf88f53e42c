#include "game/progression/cities/screens/InitNewLevelAnimationController.h"

#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/localization/Localize.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/screens/SpeechBubble.h"
#include "game/progression/cities/CityConfig.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"

namespace Gavelon {

namespace {

constexpr float BossSize = 940;

const AnimatorController Entrance{
    .States = {{.Name = "Show",
                .Length = 0.6,
                .Moves = {FadeFrom(0), SlideYFrom(-1000, 0, Ease::OutBack).Of("Boss"), ScaleFrom(0.6f).Of("City")}},
               {.Name = "Exit",
                .Length = Theme::PopupExit,
                .Moves = {FadeTo(0), SlideYTo(-1000, Ease::InQuad).Of("Boss"), ScaleTo(0).Of("Bubble")}}}};

// The city that the level opens, if it opens one.
const CityConfig* CityOf(int rank) {
  const MilestoneConfig* milestone = GameServices::GetService<MilestoneRepository>().GetConfig(std::to_string(rank));
  if (!milestone) return nullptr;
  for (const RewardConfig& reward : milestone->rewards)
    if (reward.rewardType == RewardTypes::CITY)
      return GameServices::GetService<CityRepository>().GetConfig(reward.rewardId);
  return nullptr;
}

}  // namespace

Task<const UnlockLevelDialog*> InitNewLevelAnimationController::CheckConfigs() {
  if (KvPlayerPrefs::GetOrDefault(PlayerPrefsConstants::UNLOCK_LEVEL_DIALOG_ONBOARDING, false)) co_return nullptr;
  const int rank = co_await GameServices::GetService<MilestoneProgressionModel>().GetCurrentRank();
  co_return FindUnlockLevelDialog(rank);
}

void InitNewLevelAnimationController::Started() {
  BasicPopup::Started();
  Say();
}

void InitNewLevelAnimationController::Continue() {
  KvApp::Audio().PlaySound("sfx_generic_button");
  if (++line < dialog->DialogKeys.size()) return Say();
  KvPlayerPrefs::Set(PlayerPrefsConstants::UNLOCK_LEVEL_DIALOG_ONBOARDING, true);
  Close();
}

void InitNewLevelAnimationController::Say() {
  Localize(*charDialog, dialog->DialogKeys[line]);
  bubble->GetObject().Scale = {0.5f, 0.5f, 1};
  TweenTo(*this, bubble->GetObject(), &Object::Scale, {1, 1, 1}, Theme::Smooth).SetEase(Ease::OutBack);
}

void BuildUnlockNewCity(Object& root) {
  const auto record = GameServices::GetService<SignalBoard>().Consume<TriggerNewLevelUnlockDialogSignal>();
  auto& popup = root.Add<InitNewLevelAnimationController>();
  popup.dialog = FindUnlockLevelDialog(record ? record->Rank : TriggerNewLevelUnlockDialogSignal().Rank);
  Button& view = AddWidget<Button>(root, "Continue").Filling();
  view.Clicked.Listen(popup, [&popup] { popup.Continue(); });
  view.GetObject().Add<Animator>(Entrance);

  const CityConfig* city = CityOf(popup.dialog->Rank);
  AddBackground(view, city ? city->CityPhoto : "backdrop");
  Widget& sign = AddWidget<Widget>(view, "City").Across(Anchor::Top, 260, Theme::Margin, -110);
  AddOutlinedText(sign, "New", Localized("LevelUpUnlockCity"), Theme::Heading).Across(Anchor::Top, 80);
  if (city) AddOutlinedText(sign, "Name", Localized(city->Id)).Across(Anchor::Bottom, 170);

  AddImage(view, "Boss", popup.dialog->BossImage).At(Anchor::Bottom, {0, -90}).Sized(BossSize, BossSize);
  Box& bubble = AddSpeechBubble(view, "Bubble", Anchor::Bottom).At(Anchor::Bottom, {0, BossSize - 40}).Sized(940, 290);
  AddTapCue(bubble);
  popup.bubble = bubble;
  popup.charDialog = AddText(bubble, "Line", "", Theme::Heading).Filling(Theme::Margin);
}

}  // namespace Gavelon
