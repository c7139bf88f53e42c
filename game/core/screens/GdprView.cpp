#include "game/core/screens/GdprView.h"

#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Scenes.h"
#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "engine/ui/Shapes.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/consent/IPrivacyPolicy.h"
#include "framework/services/localization/Localize.h"
#include "game/core/IDFAController.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/screens/BackKeyManagerService.h"
#include "game/onboarding/OnboardingAnalytics.h"

namespace Gavelon {

void GdprView::Started() {
  const auto listen = [this](Ref<Button> button, auto listener) {
    if (button) button->Clicked.Listen(listeners, std::move(listener));
  };
  listen(declineBtn, [this] { DeclineTerms(); });
  listen(acceptBtn, [this] { AcceptTerms(); });
  listen(iosIDFAContinueBtn, [this] { OpenIDFA(); });
  listen(privacyPolicyTextButton, [] { KvApp::PrivacyPolicy().OpenPrivacyPolicy(); });
  listen(termsOfServiceButton, [] { KvApp::PrivacyPolicy().OpenTermsOfService(); });
  RegisterBackKey();
}

// From the settings, back leaves the earlier answer as it is. At the first start there is none: back declines, and no
// screen of the game listens to the key yet.
void GdprView::RegisterBackKey() {
  auto* service = GameServices::GetService<BackKeyManagerService>();
  isUsingKvBackKeyManager = !service || !service->IsActive();
  if (!isUsingKvBackKeyManager) return service->RegisterBackKeyEvent(listeners, [this] { ClosePopup(); });
  auto& manager = KvBackKeyManager::Instance();
  manager.RegisterBackKeyEvent(listeners, [this] { DeclineTerms(); });
  manager.EnableHandleBackKey(true);
}

void GdprView::AcceptTerms() {
  KvApp::PrivacyPolicy().SetConsent(true);
  OnboardingAnalytics::TriggerAction(OnboardingActions::FTUEIntro_AcceptGDPR);
  ClosePopup();
}

void GdprView::DeclineTerms() {
  KvApp::PrivacyPolicy().SetConsent(false);
  ClosePopup();
}

Task<> GdprView::OpenIDFA() {
  listeners.StopAll();
  IDFAController controller;
  controller.TriggerCompleteTrackingFlow();
  OnboardingAnalytics::TriggerAction(OnboardingActions::FTUEIntro_AcceptGDPR);
  co_await Seconds(0.1);
  LogInfo("Closed IDFA popup");
  KvApp::PrivacyPolicy().SetConsent(controller.HasAcceptedToTrack());
  ClosePopup();
}

Task<> GdprView::ClosePopup() {
  listeners.StopAll();
  if (isUsingKvBackKeyManager) KvBackKeyManager::Instance().EnableHandleBackKey(false);
  GetObject().GetBelow<Animator>()->SetTrigger("Exit");
  co_await Seconds(Theme::PopupExit);
  answered.Complete();
}

static Button& AddPageLink(Under pages, std::string name, const LabelText& text) {
  Button& link = AddButton(pages, std::move(name), text, ButtonKind::Plain);
  CaptionOf(link).Filling().Look.size = Theme::Small;
  return link;
}

void BuildGdprPopup(Object& root) {
  auto& view = root.Add<GdprView>();
  auto& panel = AddPopup(root, Localized("ConsentTitle"));
  AddImage(panel, "Picture", "padlock").Sized(220, 220);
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

Task<> ShowGdprPopup() {
  auto& scenes = System<Scenes>();
  co_await scenes.LoadAdditive(SceneNameConstants::GdprPopup);
  const Ref<GdprView> view = scenes.FindFirst<GdprView>();
  if (view) co_await view->Answered();
  co_await scenes.Unload(SceneNameConstants::GdprPopup);
}

}  // namespace Gavelon
