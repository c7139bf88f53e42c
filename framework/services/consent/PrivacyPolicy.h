#pragma once

#include "engine/core/Owner.h"
#include "engine/data/Enum.h"
#include "framework/core/analytics/IAnalytics.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/services/consent/IPrivacyPolicy.h"
#include "framework/services/consent/IPrivacyPolicyCustomUrl.h"
#include "framework/services/consent/IUserConsentSolver.h"

namespace KvKit {

enum class UserConsentState { NotAnswered = 0, Declined = 1, Accepted = 2 };
BOOST_DESCRIBE_ENUM(UserConsentState, NotAnswered, Declined, Accepted)

// The addresses of the framework's legal pages, for a game that has none of its own.
struct LegalPages {
  static constexpr bool IsSystem = true;

  std::string PrivacyPolicy = "https://www.corvane.example/privacy-policy?app={0}&locale={1}";
  std::string TermsOfService = "https://www.corvane.example/terms-of-service?app={0}&locale={1}";
};

// The consent module. When no choice is stored, it shows the game's consent dialog and holds start-up until the dialog
// has closed. If the dialog fails, start-up continues and the next start asks again.
class PrivacyPolicy final : public IPrivacyPolicy, public IKvAppComponent, public Owner {
 public:
  static constexpr std::string_view PRIVACY_POLICY_CONSENT_STATE_KEY = "_Kv_PrivacyPolicyConsentState";

  // Without a solver the player is never asked. Without custom addresses the framework's pages are shown.
  PrivacyPolicy(IUserConsentSolver* solver, IAnalytics& analyticsSender, const IPrivacyPolicyCustomUrl* pages)
      : userConsentSolver(solver), analytics(analyticsSender), privacyPolicyCustomUrl(pages) {}

  bool HasConsented() const override { return consentState == UserConsentState::Accepted; }
  void SetConsent(bool agree) override;
  void OpenPrivacyPolicy() override;
  void OpenTermsOfService() override;

  void Initialize() override;
  void Shutdown() override { initialized = false; }
  bool Initialized() const override { return initialized; }

 private:
  Task<> AskForConsent();
  void LogPrivacyConsentChanged(UserConsentState previous);
  static void OpenPage(std::string_view address);

  bool initialized = false;
  UserConsentState consentState = UserConsentState::NotAnswered;
  IUserConsentSolver* const userConsentSolver;
  IAnalytics& analytics;
  const IPrivacyPolicyCustomUrl* const privacyPolicyCustomUrl;
};

}  // namespace KvKit
