#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/GameServices.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/core/router/RouterService.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/qa/screens/QAPanelsTool.h"
#include "game/qa/screens/QATool.h"

namespace Gavelon {

namespace {

using Keys = PlayerPrefsConstants;

OnboardingDAO& Tutorial() { return GameServices::GetService<OnboardingDAO>(); }

void Reload() { GameServices::GetService<RouterService>().OpenRouter(RoutingSource::DebugTool); }

template <OnboardingSteps Step>
void GoTo(QAToolView&) {
  KvPlayerPrefs::Set(Keys::HAS_SHOWN_TUTORIAL, false);
  Tutorial().SetCurrentStep(Step);
  Reload();
}

// The login screen stays open: opened again, it would have the tutorial begin for the account that is yet to come.
void SkipAll(QAToolView&) {
  Tutorial().FinishOnboarding();
  if (!PlayerProfile::IsFirstTimeInGame()) return Reload();
  KvPlayerPrefs::Set(Keys::USED_SOCIAL_LOGIN_SCREEN, false);
  System<Scenes>().FindFirst<QAPanelsTool>()->HideQAToolsContainer();
}

// The step stays as it is.
void GoToPawnShop(QAToolView&) {
  KvPlayerPrefs::Set(Keys::HAS_SHOWN_TUTORIAL, false);
  KvPlayerPrefs::Set(Keys::HAS_SHOWN_PAWNSHOP_ONBOARDING, false);
  Reload();
}

template <const auto& Key>
void Reset(QAToolView&) {
  KvPlayerPrefs::Set(Key, false);
}

}  // namespace

QATool OnboardingQATool() {
  using enum QAControl::Kind;
  return {.Tab = "Tutorial",
          .Name = "OnboardingQATool",
          .Controls = {
              {Button, "SkipOnboarding", "Skip all", SkipAll},
              {Button, "GoToFirstAuctionOnboarding", "First auction", GoTo<OnboardingSteps::FirstAuction>},
              {Button, "GoToLobbyOnboarding", "Lobby", GoTo<OnboardingSteps::LobbyIntroduction>},
              {Button, "GoToPawnShopOnboarding", "Pawn shop", GoToPawnShop},
              {Button, "ResetCharacterOnboarding", "Reset characters", Reset<Keys::HAS_SHOWN_CHAR_ONBOARDING>},
              {Button, "ResetPawnshopOnboarding", "Reset pawn shop", Reset<Keys::HAS_SHOWN_PAWNSHOP_ONBOARDING>},
              {Button, "ResetBidBoomOnboarding", "Reset Bid Boom", Reset<Keys::HAS_SHOWN_BIDBOOM_ONBOARDING>},
              {Button, "ResetAvatarOnboarding", "Reset avatar", Reset<Keys::HAS_SHOWN_AVATAR_ONBOARDING>},
              {Button, "ResetVeskHelp", "Reset Vesk's hint",
               [](auto&) { KvPlayerPrefs::Set(Keys::PAWNSHOP_ONBOARDING_VESK_HELP_CASE2, 0); }},
          }};
}

}  // namespace Gavelon
