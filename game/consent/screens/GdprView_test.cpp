#include "game/consent/screens/GdprView.h"

#include <gtest/gtest.h>

#include "engine/core/PlatformInfo.h"
#include "engine/core/Scenes.h"
#include "framework/core/signals/GameServices.h"
#include "framework/services/consent/PrivacyPolicy.h"
#include "framework/services/localization/Localization.h"
#include "game/consent/GavelonPrivacyPolicyCustomUrl.h"
#include "game/core/api/Endpoints.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"
#include "testing/RecordedAnalytics.h"
#include "vendors/ads/ScriptedAdNetwork.h"
#include "vendors/analytics/AnalyticsSink.h"

namespace Gavelon {

void RegisterConsentScenes(Scenes& scenes);
namespace {

using Texts = std::vector<std::string>;

class ConsentTest : public testing::Test {
 protected:
  ConsentTest() {
    Localization::Init();
    auto& scenes = System<Scenes>();
    scenes.Register("Splash", [](Object&) {});
    RegisterConsentScenes(scenes);
    stage.Open("Splash");
  }

  void StartApp() {
    policy.Initialize();
    stage.Pass(1);
  }
  bool IsPopupOpen() const { return System<Scenes>().IsLoaded(SceneNameConstants::GdprPopup); }

  Testing::Stage stage;
  Testing::RecordedAnalytics analytics;
  GdprUserConsentSolver solver;
  GavelonPrivacyPolicyCustomUrl pages;
  PrivacyPolicy& policy = stage.Runtime().Provide<IPrivacyPolicy, PrivacyPolicy>(&solver, analytics, &pages);
};

TEST_F(ConsentTest, ANewPlayerIsAskedOnceAndStartUpWaits) {
  StartApp();
  EXPECT_TRUE(stage.Has("Your privacy"));
  EXPECT_FALSE(policy.Initialized());
  stage.Tap("PrivacyPolicy");
  stage.Tap("TermsOfService");
  EXPECT_EQ(System<PlatformInfo>().OpenedAddresses.size(), 2);

  stage.Tap("Accept");
  EXPECT_TRUE(policy.HasConsented());
  EXPECT_FALSE(policy.Initialized());
  const auto& step = System<Vendors::AnalyticsSinks>().Backend.Records().back();
  EXPECT_EQ(step.Name, "onboarding_step_finished");
  EXPECT_EQ(step.Values, (Vendors::AnalyticsValues{{"step_number", 1.0},
                                                   {"step_name", "FTUEIntro_AcceptGDPR"},
                                                   {"optional", 0.0},
                                                   {"onboarding_version", 4.0}}));
  stage.PassUntil([&] { return policy.Initialized(); }, 1);
  EXPECT_FALSE(IsPopupOpen());

  StartApp();
  EXPECT_TRUE(policy.Initialized());
  EXPECT_FALSE(IsPopupOpen());
}

TEST_F(ConsentTest, OnlyTheFirstAnswerCounts) {
  StartApp();
  stage.Tap("Decline");
  stage.Get<Button>("Accept").Click();
  stage.PressBack();
  stage.PassUntil([&] { return policy.Initialized(); }, 1);
  EXPECT_FALSE(policy.HasConsented());
  EXPECT_EQ(analytics.Reports, Texts{"kv_privacy_consent_changed new_status=0"});
}

TEST_F(ConsentTest, BackDeclinesAtTheFirstStart) {
  StartApp();
  stage.PressBack();
  stage.Pass(1);
  EXPECT_FALSE(IsPopupOpen());
  EXPECT_EQ(analytics.Reports, Texts{"kv_privacy_consent_changed new_status=0"});
}

TEST_F(ConsentTest, AppleDevicesHaveOnlyAContinueButton) {
  System<PlatformInfo>().Kind = Platform::Ios;
  StartApp();
  EXPECT_FALSE(stage.Find("Accept"));
  stage.Tap("Continue");
  stage.PassUntil([&] { return policy.Initialized(); }, 1);
  EXPECT_TRUE(policy.HasConsented());
  EXPECT_EQ(Vendors::ScriptedAdNetwork::Current().SetUpCalls, Texts{"tracking true"});
}

TEST_F(ConsentTest, WithoutItsPopupTheAppStartsAllTheSame) {
  StartApp();
  System<Scenes>().Load("Splash");
  stage.Pass(0.1);
  EXPECT_TRUE(policy.Initialized());
  EXPECT_FALSE(policy.HasConsented());
}

TEST(LegalPages, AreServedWhereTheLinksLead) {
  Testing::GameStage stage;
  ConnectTo("http://127.0.0.1:81");
  const GavelonPrivacyPolicyCustomUrl pages;
  for (const std::string& address : {pages.PRIVACY_POLICY_URL(), pages.TERMS_OF_SERVICE_URL()}) {
    EXPECT_TRUE(address.starts_with("http://127.0.0.1:81/")) << address;
    EXPECT_EQ(stage.Services.Handle({.Url = address}).Status, 200) << address;
  }
}

}  // namespace
}  // namespace Gavelon
