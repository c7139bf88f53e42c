/*
 * Drives the consent module through start, answer and restart, with the fixture itself as the
 * dialog. SolveConsent hands out the task of `answered`, so a test decides when and how the dialog
 * ends. Start makes and initializes a new module on the same stage, which keeps the stored
 * consent, so a second Start acts as the next launch of the app. Stage time passes before a test
 * checks that the module has noticed the end of the task.
 */
#include "framework/services/consent/PrivacyPolicy.h"

#include <gtest/gtest.h>

#include "engine/core/PlatformInfo.h"
#include "framework/core/persistence/KvObjectSerializer.h"
#include "testing/RecordedAnalytics.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

class GamePages final : public IPrivacyPolicyCustomUrl {
 public:
  std::string CHILDREN_PRIVACY_POLICY_URL() const override { return {}; }
  std::string PRIVACY_POLICY_URL() const override { return "https://game/privacy?app={0}&locale={1}"; }
  std::string TERMS_OF_SERVICE_URL() const override { return "https://game/terms?app={0}&locale={1}"; }
};

class PrivacyPolicyTest : public testing::Test, public IUserConsentSolver {
 protected:
  Task<> SolveConsent() override {
    ++questions;
    return answered.Task();
  }

  std::unique_ptr<PrivacyPolicy> Start(const IPrivacyPolicyCustomUrl* pages = nullptr) {
    // Reports hold only what happened since the latest Start.
    analytics.Reports.clear();
    auto policy = std::make_unique<PrivacyPolicy>(this, analytics, pages);
    policy->Initialize();
    return policy;
  }

  Testing::Stage stage;
  Testing::RecordedAnalytics analytics;
  Completion<> answered;
  int questions = 0;
};

TEST_F(PrivacyPolicyTest, AsksOnceAndReportsEachAnswer) {
  auto policy = Start();
  EXPECT_FALSE(policy->Initialized());
  policy->SetConsent(true);
  // The answer alone doesn't end initialization; the dialog's task must finish too.
  EXPECT_FALSE(policy->Initialized());
  answered.Complete();
  stage.Pass(0.1);
  EXPECT_TRUE(policy->Initialized());
  EXPECT_TRUE(policy->HasConsented());
  policy->SetConsent(false);
  EXPECT_EQ(analytics.Reports, (std::vector<std::string>{"kv_privacy_consent_changed new_status=1",
                                                         "kv_privacy_consent_changed new_status=0 previous_status=1"}));

  // Declined is a stored answer too, so the second start asks nothing.
  policy = Start();
  EXPECT_TRUE(policy->Initialized());
  EXPECT_FALSE(policy->HasConsented());
  EXPECT_EQ(questions, 1);
}

TEST_F(PrivacyPolicyTest, AFailedQuestionLetsTheAppStartAndIsAskedAgain) {
  stage.ExpectLog("The consent dialog has failed: no such scene");
  auto policy = Start();
  answered.Fail(std::make_exception_ptr(std::runtime_error("no such scene")));
  stage.Pass(0.1);
  EXPECT_TRUE(policy->Initialized());
  EXPECT_FALSE(policy->HasConsented());

  // A new completion, still open, replaces the failed one, or the second dialog would fail at
  // once.
  answered = {};
  policy = Start();
  EXPECT_FALSE(policy->Initialized());
  EXPECT_EQ(questions, 2);

  answered = {};  // cancels the dialog
  stage.Pass(0.1);
  EXPECT_TRUE(policy->Initialized());
}

TEST_F(PrivacyPolicyTest, AnUnreadableAnswerIsAskedForAgain) {
  // A text under this key can't be read as the enum, so the state falls back to NotAnswered and
  // the dialog opens.
  KvObjectSerializer::SerializeAndSave(PrivacyPolicy::PRIVACY_POLICY_CONSENT_STATE_KEY, std::string("yes"));
  stage.ExpectLog("can't be read");
  EXPECT_FALSE(Start()->HasConsented());
  EXPECT_EQ(questions, 1);
}

TEST_F(PrivacyPolicyTest, OpensThePagesForThisAppAndLanguage) {
  auto& platform = System<PlatformInfo>();
  platform.BundleId = "com.example.game";
  platform.Language = "pt";
  const GamePages pages;
  const auto policy = Start(&pages);
  policy->OpenPrivacyPolicy();
  policy->OpenTermsOfService();
  // Without `pages` the framework's address is used. This Start also clears the reports, which is
  // why the list below holds one event though three pages were opened.
  Start()->OpenPrivacyPolicy();
  EXPECT_EQ(
      platform.OpenedAddresses,
      (std::vector<std::string>{"https://game/privacy?app=com.example.game&locale=Portuguese",
                                "https://game/terms?app=com.example.game&locale=Portuguese",
                                "https://www.corvane.example/privacy-policy?app=com.example.game&locale=Portuguese"}));
  EXPECT_EQ(analytics.Reports, std::vector<std::string>{"kv_opened_pp"});
}

}  // namespace
}  // namespace KvKit
