#include "framework/services/login/KvSocial.h"

#include <gtest/gtest.h>

#include "engine/net/InProcessHttp.h"
#include "testing/RecordedAnalytics.h"
#include "testing/Stage.h"
#include "vendors/StandIns.h"

namespace KvKit {
namespace {

class KvSocialTest : public testing::Test {
 protected:
  KvSocialTest() {
    facebook.Initialize();
    stage.Await(social.Login());
    facebook.GraphCalls.clear();
  }
  std::vector<KvSocialRequest> Requests(RequestType type) { return social.CachedRequests()->at(type); }

  Testing::Stage stage;
  InProcessHttp& http = stage.Runtime().Provide<IHttp, InProcessHttp>(
      [](const HttpRequest&) -> DelayedResponse { return HttpResponse{.Status = 200}; });
  Vendors::ScriptedFacebook& facebook = static_cast<Vendors::ScriptedFacebook&>(System<Vendors::IFacebook>());
  Testing::RecordedAnalytics analytics;
  SocialAnalytics socialAnalytics{analytics};
  KvSocial social{socialAnalytics};
};

TEST_F(KvSocialTest, FriendsAreFetchedOnceASession) {
  EXPECT_EQ(facebook.Permissions, (std::vector<std::string>{"public_profile", "email"}));
  EXPECT_EQ(stage.Await(social.GetFriends())->at(1).Name, "Ines Okafor");
  EXPECT_TRUE(social.GetFriends().IsFinished());
  EXPECT_EQ(facebook.GraphCalls.size(), 1);
  EXPECT_EQ(stage.Await(social.FetchUserData("1042231"))->Name, "Tomas Reyl");

  const KvLoginUser user{{"1", "http://face", "Mara"}, Providers::Facebook, "1", "secret"};
  stage.Await(social.Logout(user));
  EXPECT_EQ(analytics.Reports,
            (std::vector<std::string>{
                "fb_friends_in_app := 3",
                "kv_facebook_login fb_action=logout fb_name=Mara fb_id=1 fb_profile_pic_link=http://face "
                "fb_friends_in_app=3",
            }));
  stage.ExpectLog("Error fetching friends: There is no session");
  EXPECT_FALSE(stage.Await(social.GetFriends()));
}

TEST_F(KvSocialTest, RequestsOfFriendsAreAnswered) {
  facebook.AppRequests = R"([
    {"id": "r1", "action_type": "send", "object": {"id": "gift", "title": "A gift"}, "from": {"id": "7"}, "to": {"id": "1"},
     "created_time": "2026-05-01T10:00:00+0000"},
    {"id": "r2", "action_type": "askfor", "from": {"id": "8"}, "to": {"id": "1"}},
    {"id": "r3", "action_type": "askfor", "from": {"id": "9"}, "to": {"id": "1"}},
    {"id": "r4", "action_type": "invite", "from": {"id": "9"}},
    {"id": "r5", "action_type": "turn", "from": {"id": "9"}},
    {"id": "r6", "action_type": "send"}])";
  const auto requests = stage.Await(social.FetchSocialRequests());
  EXPECT_EQ(requests->size(), 4);
  EXPECT_EQ(requests->at(RequestType::INVITE).at(0).requestId, "r4");
  EXPECT_EQ(requests->at(RequestType::SEND).at(0).requestTitle, "A gift");
  stage.Pass(0.1);
  EXPECT_EQ((std::vector(facebook.GraphCalls.begin() + 1, facebook.GraphCalls.end())),
            (std::vector<std::string>{"DELETE r5", "DELETE r6"}));

  EXPECT_TRUE(stage.Await(social.ClaimGift(Requests(RequestType::SEND))));
  EXPECT_EQ(facebook.GraphCalls.back(), R"(DELETE ?ids=[ "r1" ])");
  EXPECT_TRUE(stage.Await(social.AcceptSolicitation(Requests(RequestType::ASKFOR), {.ObjectId = "coin"})));
  EXPECT_EQ(facebook.GraphCalls.back(), R"(DELETE ?ids=[ "r2", "r3" ])");
  EXPECT_EQ(facebook.SentRequests.at(0).To, (std::vector<std::string>{"8", "9"}));
  const std::string transaction = "kv_facebook_transaction fb_transaction_type=";
  EXPECT_EQ(analytics.Reports, (std::vector<std::string>{
                                   transaction + "claim fb_from_id=7 product_name=gift fb_to_id=1",
                                   transaction + "send fb_from_id=1041970 product_name=coin fb_to_id=8",
                                   transaction + "send fb_from_id=1041970 product_name=coin fb_to_id=9",
                                   transaction + "accept fb_from_id=8 product_name=coin fb_to_id=1",
                                   transaction + "accept fb_from_id=9 product_name=coin fb_to_id=1",
                               }));
}

TEST_F(KvSocialTest, FailuresReturnFalse) {
  stage.ExpectLog("Not all requests are gifts");
  EXPECT_FALSE(
      stage.Await(social.ClaimGift({{.requestType = RequestType::SEND}, {.requestType = RequestType::ASKFOR}})));
  EXPECT_TRUE(facebook.GraphCalls.empty());
  facebook.CancelsDialogs = true;
  EXPECT_FALSE(stage.Await(social.AskForGift({})));
  facebook.GraphError = "Busy";
  stage.ExpectLog("Error deleting request: Busy");
  EXPECT_FALSE(stage.Await(social.DeleteRequest({.requestId = "r"})));
  facebook.LogOut();
  stage.ExpectLog("Error sending gift: facebook not available.");
  EXPECT_FALSE(stage.Await(social.SendGift({})));
  EXPECT_FALSE(stage.Await(social.FetchAppConnectionStatus()).StillConnected);
  EXPECT_TRUE(analytics.Reports.empty());
}

}  // namespace
}  // namespace KvKit
