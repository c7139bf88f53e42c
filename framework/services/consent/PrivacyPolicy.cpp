/*
 * Loads the stored consent at start-up, asks for it when there is none, and opens the legal pages.
 * Initialize leaves the module uninitialized while the dialog's task runs; AskForConsent ends that
 * wait. The answer itself arrives separately through SetConsent, which changes the state, stores
 * it and then reports the change. Both page methods choose an address, pass it to OpenPage to be
 * filled in, and send an event.
 */
#include "framework/services/consent/PrivacyPolicy.h"

#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Encoding.h"
#include "framework/core/persistence/KvObjectSerializer.h"
#include "framework/services/localization/LocalizationCultureInfo.h"

namespace KvKit {

static constexpr std::string_view Source = "PrivacyPolicy";

void PrivacyPolicy::Initialize() {
  initialized = false;
  consentState = KvObjectSerializer::LoadOrDefault<UserConsentState>(PRIVACY_POLICY_CONSENT_STATE_KEY);
  // AskForConsent isn't awaited, so Initialize can return while the dialog is still open.
  if (consentState == UserConsentState::NotAnswered && userConsentSolver)
    AskForConsent();
  else
    initialized = true;
}

Task<> PrivacyPolicy::AskForConsent() {
  try {
    co_await userConsentSolver->SolveConsent();
  } catch (const std::exception& error) {
    KvDebug::LogError(Format("The consent dialog has failed: {0}", error.what()), Source);
  } catch (const TaskCancelled&) {
    KvDebug::LogWarning("The consent dialog was closed without an answer", Source);
  }
  // Reached after an answer, an error or a cancellation, since start-up would otherwise keep
  // waiting.
  initialized = true;
}

void PrivacyPolicy::SetConsent(bool agree) {
  const UserConsentState previous = consentState;
  consentState = agree ? UserConsentState::Accepted : UserConsentState::Declined;
  KvObjectSerializer::SerializeAndSave(PRIVACY_POLICY_CONSENT_STATE_KEY, consentState);
  KvDebug::LogInfo(Format("Consent changed. Previous: {0} New: {1}", EnumName(previous), EnumName(consentState)),
                   Source);
  LogPrivacyConsentChanged(previous);
}

void PrivacyPolicy::LogPrivacyConsentChanged(UserConsentState previous) {
  IAnalytics::Parameters parameters{{"new_status", HasConsented()}};
  // A first answer has no previous status: accepting sends new_status=1 alone, and declining later
  // sends new_status=0 with previous_status=1.
  if (previous != UserConsentState::NotAnswered)
    parameters.emplace_back("previous_status", previous == UserConsentState::Accepted);
  analytics.SendEvent("kv_privacy_consent_changed", parameters);
}

void PrivacyPolicy::OpenPrivacyPolicy() {
  OpenPage(privacyPolicyCustomUrl ? privacyPolicyCustomUrl->PRIVACY_POLICY_URL() : System<LegalPages>().PrivacyPolicy);
  analytics.SendEvent("kv_opened_pp", {});
}

void PrivacyPolicy::OpenTermsOfService() {
  OpenPage(privacyPolicyCustomUrl ? privacyPolicyCustomUrl->TERMS_OF_SERVICE_URL()
                                  : System<LegalPages>().TermsOfService);
  analytics.SendEvent("kv_opened_tos", {});
}

void PrivacyPolicy::OpenPage(std::string_view address) {
  auto& platform = System<PlatformInfo>();
  const auto* language = LocalizationCultureInfo::Current();
  platform.OpenAddress(
      Format(address, PercentEncode(platform.BundleId), language ? language->FullName : std::string_view("Unknown")));
}

}  // namespace KvKit
