#include "game/progression/events/screens/EventPopups.h"

#include "engine/motion/Animator.h"
#include "engine/ui/ParticleBurst.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/services/localization/Localize.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/constants/ContentConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/lobby/ILobby.h"
#include "game/core/screens/TurningRays.h"
#include "game/progression/events/screens/EventPrefabUI.h"
#include "game/progression/rewards/RewardLook.h"

namespace Gavelon {

using namespace Theme;

static constexpr double SecondsAfterClaim = 1;

static const AnimatorController PrizeMotion{
    .States = {{.Name = "Land", .Length = 0.6, .Moves = {ScaleFrom(2.2f, 1, Ease::OutBounce), FadeFrom(0)}}}};

void PopUpEventFinishedUI::Started() {
  BasicPopup::Started();
  if (!rewardImage) return Close();  // it was opened without a prize
  KvApp::Audio().PlaySound("sfx_level_up");
  PlayBurst(*rewardImage, "Particles/confetti", Bursts::Confetti);
}

Task<> PopUpEventFinishedUI::DoClose() {
  co_await Leave(rewardImage ? SecondsAfterClaim : 0);
  RemoveScene();
}

// The server has changed the characters, so the next screen asks for them again.
static void OnPrizeShown(const RewardConfig& prize) {
  if (prize.rewardType == RewardTypes::CHARACTER || prize.rewardType == RewardTypes::CHARACTER_TOKEN)
    GameServices::GetService<CharacterModel>().InvalidateCachedCharacterList();
}

void BuildEventFinishedPopup(Object& root) {
  auto& popup = root.Add<PopUpEventFinishedUI>();
  const auto result = GameServices::GetService<SignalBoard>().Consume<EventPrizeSignal>();
  if (!result) return;
  const std::string place = std::to_string(result->PlayerPosition + 1);
  Stack& panel = AddPopup(root, Localized(result->PlayerPosition == 0 ? "EventFirstPlace" : "EventSecondPlace"));

  Widget& stage = AddWidget<Widget>(panel, "Prize").Sized(520, 420);
  AddTurningRays(stage, 620);
  popup.rewardImage = AddImage(stage, "Reward", LookOf(result->Prize).Picture).Filling(30);
  popup.rewardImage->GetObject().Add<Animator>(PrizeMotion);
  AddImage(stage, "Medal", "Results/medal" + place).At(Anchor::LowerRight).Sized(170, 170);
  AddOutlinedText(stage, "Place", place, Title).At(Anchor::LowerRight, {0, 24}).Sized(170, 130);

  AddOutlinedText(panel, "Amount", Format("{0}x", result->Prize.amount), Huge).Sized(600, 130);
  popup.okButton = AddButton(panel, "Claim", Localized("ButtonClaim"));
  OnPrizeShown(result->Prize);
}

void PopUpEventUI::Started() {
  BasicPopup::Started();
  if (!goButton) return Close();  // it was opened without an event
  goButton->Clicked.Listen(*this, [this] { Go(); });
}

void PopUpEventUI::Go() {
  KvApp::Audio().PlaySound("sfx_button_select");
  if (ILobby* lobby = GameServices::FindService<ILobby>()) lobby->OpenSubScreen(SceneNameConstants::EventsSelectionUI);
  Close();
}

void BuildEventPopup(Object& root) {
  auto& popup = root.Add<PopUpEventUI>();
  const auto event = GameServices::GetService<SignalBoard>().Consume<EventsConfig>();
  if (!event) return;
  Stack& panel = AddPopup(root, LocalizedOr(event->Id, event->Name));
  AddParagraph(panel, "Description", LocalizedOr(event->Id + "_Description", event->Description));
  AddEventPrizes(AddRow(panel, "Prizes", EventPrizeHeight), *event);
  popup.goButton = AddButton(panel, "Go", Localized("EventGo"));
  popup.okButton = AddCloseButton(panel);
}

}  // namespace Gavelon
