#include "framework/services/login/SocialAnalytics.h"

#include "engine/data/Text.h"
#include "framework/core/logging/KvDebug.h"

namespace KvKit {

void SocialAnalytics::LogFacebookLogin(FacebookLoginAction facebookAction, const std::optional<KvLoginUser>& loggedUser,
                                       const std::optional<SocialUsers>& userFriends) {
  IAnalytics::Parameters parameters{{FB_ACTION, ToLower(EnumName(facebookAction))}};
  if (loggedUser) {
    parameters.push_back(AnalyticsParameter::Personal(FB_NAME, loggedUser->Name));
    parameters.emplace_back(FB_ID, loggedUser->UserId);
    parameters.push_back(AnalyticsParameter::Personal(FB_PROFILE_PIC_LINK, loggedUser->PictureUrl));
    if (userFriends) parameters.emplace_back(FB_FRIENDS_IN_APP, userFriends->size());
  } else {
    KvDebug::LogError("There is no logged user (value is null). Sending only action parameter.", "SocialAnalytics");
  }
  analytics.SendEvent(FACEBOOK_LOGIN, parameters);
}

void SocialAnalytics::LogFacebookTransaction(FacebookTransaction transactionType, const std::string& fbFromID,
                                             const std::string& fbToID, const std::string& productName) {
  IAnalytics::Parameters parameters{
      {FB_TRANSACTION_TYPE, ToLower(EnumName(transactionType))}, {FB_FROM_ID, fbFromID}, {PRODUCT_NAME, productName}};
  if (!fbToID.empty()) parameters.emplace_back(FB_TO_ID, fbToID);
  analytics.SendEvent(FACEBOOK_TRANSACTION, parameters);
}

void SocialAnalytics::SetFriendsInApp(std::size_t count) {
  analytics.SetUserProperty(FB_FRIENDS_IN_APP, std::to_string(count));
}

}  // namespace KvKit
