#include "game/consent/screens/GdprView.h"

#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Waits.h"
#include "engine/ui/Widgets.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/consent/IPrivacyPolicy.h"
#include "framework/services/localization/Localize.h"
#include "game/consent/IDFAController.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "game/core/screens/TitleScreen.h"
#include "game/onboarding/OnboardingAnalytics.h"
#include "vendors/ads/AdNetwork.h"

namespace Gavelon {

void GdprView::Started() {
  BasicPopup::Started();
  const auto listen = [this](Ref<Button> button, auto listener) {
    if (button) button->Clicked.Listen(*this, std::move(listener));
  };
  listen(declineBtn, [this] { DeclineTerms(); });
  listen(acceptBtn, [this] { AcceptTerms(); });
  listen(iosIDFAContinueBtn, [this] { OpenIDFA(); });
  listen(privacyPolicyTextButton, [] { KvApp::PrivacyPolicy().OpenPrivacyPolicy(); });
  listen(termsOfServiceButton, [] { KvApp::PrivacyPolicy().OpenTermsOfService(); });

  isStartingUp = !GameServices::FindService<RouterService>();
  if (dim && !isStartingUp) dim->Alpha = 1;                // only the title screen stays undimmed
  KvBackKeyManager::Instance().EnableHandleBackKey(true);  // it is off while the app starts
}

// During start-up the back key declines. Later it closes the popup and changes nothing.
void GdprView::HandleBackKey() { isStartingUp ? DeclineTerms() : Close(); }

void GdprView::AcceptTerms() {
  KvApp::PrivacyPolicy().SetConsent(true);
  OnboardingAnalytics::TriggerAction(OnboardingActions::FTUEIntro_AcceptGDPR);
  Close();
}

void GdprView::DeclineTerms() {
  KvApp::PrivacyPolicy().SetConsent(false);
  Close();
}

Task<> GdprView::OpenIDFA() {
  iosIDFAContinueBtn->Interactable = false;
  IDFAController controller;
  controller.TriggerCompleteTrackingFlow();
  OnboardingAnalytics::TriggerAction(OnboardingActions::FTUEIntro_AcceptGDPR);
  co_await Seconds(0.1);
  LogInfo("Closed IDFA popup");
  KvApp::PrivacyPolicy().SetConsent(controller.HasAcceptedToTrack());
  System<Vendors::IAdNetwork>().AllowAdvertiserTracking(controller.HasAcceptedToTrack());
  Close();
}

Task<> GdprView::DoClose() {
  if (isStartingUp) KvBackKeyManager::Instance().EnableHandleBackKey(false);
  return BasicPopup::DoClose();
}

static Button& AddPageLink(WidgetParent pages, std::string name, const LabelText& text) {
  Button& link = AddButton(pages, std::move(name), text, ButtonKind::Plain);
  TextStyle& style = CaptionOf(link).Filling().Style;
  style.size = Theme::Small;
  style.color = Theme::Hex(0x1B62C4);  // the texts bring their underline
  return link;
}

void BuildGdprPopup(Object& root) {
  auto& view = root.Add<GdprView>();
  auto& panel = AddPopupBelowYard(root, Localized("ConsentTitle"));
  view.dim = DimOf(panel);
  AddParagraph(panel, "Description", Localized("ConsentDescription"));

  auto& pages = AddRow(panel, "Pages", 100);
  view.privacyPolicyTextButton = AddPageLink(pages, "PrivacyPolicy", Localized("ConsentPrivacyPolicy"));
  view.termsOfServiceButton = AddPageLink(pages, "TermsOfService", Localized("ConsentTermsOfService"));

  auto& answers = AddRow(panel, "Answers");
  if (System<PlatformInfo>().Kind == Platform::Ios) {
    view.iosIDFAContinueBtn = AddButton(answers, "Continue", Localized("ButtonContinue"));
  } else {
    view.declineBtn = AddButton(answers, "Decline", Localized("ConsentDeclineButton"), ButtonKind::Secondary);
    view.acceptBtn = AddButton(answers, "Accept", Localized("ConsentAcceptButton"));
  }
}

static Task<> AskForConsent() { co_await ShowPopup(SceneNameConstants::GdprPopup); }

Task<> GdprUserConsentSolver::SolveConsent() { return AskForConsent(); }

}  // namespace Gavelon
