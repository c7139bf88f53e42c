#include "game/lobby/tutorial/screens/LobbyScripts.h"

#include "game/core/lobby/LobbySignals.h"
#include "game/lobby/screens/LobbyController.h"
#include "game/onboarding/screens/TutorialScript.h"
#include "game/onboarding/screens/TutorialTarget.h"

namespace Gavelon {

namespace {

using enum OnboardingElementType;
using enum OnboardingActions;

using GoToCitiesBehaviour = SignalStep<OnOpenCitySelect>;

// Completed by the first tap on the lobby's pawn shop tab, which opens the shop as usual.
class ClickPawnShopPlayableBehaviour final : public OnboardingPlayableBehaviour {
 public:
  using OnboardingPlayableBehaviour::OnboardingPlayableBehaviour;

  void Entered() override {
    if (canPlayTimeline) return;
    Begin();
    clicking = LobbyController::GetInstance()->GetObject().FindChild("PawnShop")->Get<Button>()->Clicked.Listen([this] {
      const Subscription last = std::exchange(clicking, {});
      canPlayTimeline = true;
      Complete();
    });
  }

 private:
  Subscription clicking;
  bool canPlayTimeline = false;
};

// Points at something that can't be tapped yet. Any tap goes on.
void Show(TutorialScript& script, std::string textKey, OnboardingElementType target, OnboardingActions action) {
  OnboardingPlayableAsset step = PointAt(target, action);
  step.enableClick = false;
  script.Line({TutorialSpeaker::Assistant, std::move(textKey)}).Add<WaitForClickPlayableBehaviour>(step);
}

void WriteIntroduction(TutorialScript& script) {
  script.Say({TutorialSpeaker::Assistant, "Tutorial_LobbyWelcome"}, FTUEHUB_Welcome);
  Show(script, "Tutorial_LobbyChests", LOBBY_CHESTS, FTUEHUB_Gacha);
  Show(script, "Tutorial_LobbyAvatar", LOBBY_AVATAR_BUTTON, FTUEHUB_Avatar);
  Show(script, "Tutorial_LobbyStore", LOBBY_SHOP_BUTTON, FTUEHUB_Store);
  Show(script, "Tutorial_LobbyLevel", LOBBY_LEVEL, Unassigned);
  script.Line({TutorialSpeaker::Assistant, "Tutorial_LobbyPlay"})
      .Add<GoToCitiesBehaviour>(PointAt(LOBBY_PLAY_BUTTON, FTUEHUB_Play));
  constexpr float cityButton = 400;
  script.Say({TutorialSpeaker::Assistant, "Tutorial_LobbyCities", cityButton}, FTUEHUB_Goals);
  script.Add<TimelineFinishedPlayableBehaviour>();
}

void WriteInvitationToPawnShop(TutorialScript& script) {
  script.Line({TutorialSpeaker::Assistant, "Tutorial_LobbyPawnShop"})
      .Add<ClickPawnShopPlayableBehaviour>(PointAt(LOBBY_PAWN_SHOP_BUTTON, Unassigned));
  script.Add<TimelineFinishedPlayableBehaviour>();
}

// By the names of the lobby's widgets.
constexpr std::pair<const char*, OnboardingElementType> Targets[] = {
    {"Energy", HUD_ENERGY},         {"EditAvatar", LOBBY_AVATAR_BUTTON},
    {"Milestones", LOBBY_LEVEL},    {"Characters", LOBBY_ASSISTENT_BUTTON},
    {"Chests", LOBBY_CHESTS},       {"Play", LOBBY_PLAY_BUTTON},
    {"Store", LOBBY_SHOP_BUTTON},   {"PawnShop", LOBBY_PAWN_SHOP_BUTTON},
    {"Home", LOBBY_AUCTION_BUTTON},
};

}  // namespace

LobbyOnboardingController& AddLobbyOnboarding(LobbyController& lobby) {
  Object& root = lobby.GetObject();
  for (const auto& [name, id] : Targets) AddTutorialTarget(*root.FindChild(name)->GetWidget(), id);
  auto& director = root.Add<LobbyOnboardingController>();
  director.lobby = lobby;
  director.introTimeLine = AddTutorialScript(root, "Introduction", WriteIntroduction);
  director.prePawnshopTimeline = AddTutorialScript(root, "InvitationToPawnShop", WriteInvitationToPawnShop);
  return director;
}

}  // namespace Gavelon
