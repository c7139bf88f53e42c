#pragma once

#include <optional>
#include <string>

#include "framework/KvKit.h"
#include "framework/core/analytics/IAnalytics.h"
#include "framework/services/login/ISocialNetwork.h"

namespace KvKit {

enum class FacebookLoginAction { LogIn = 0, LogOut = 1 };
BOOST_DESCRIBE_ENUM(FacebookLoginAction, LogIn, LogOut)

enum class FacebookTransaction { Accept = 0, Ask = 1, Claim = 2, Invite = 3, Send = 4 };
BOOST_DESCRIBE_ENUM(FacebookTransaction, Accept, Ask, Claim, Invite, Send)

// The analytics events about logins and the social network.
class SocialAnalytics {
 public:
  static constexpr const char* FACEBOOK_LOGIN = "kv_facebook_login";
  static constexpr const char* FACEBOOK_TRANSACTION = "kv_facebook_transaction";
  static constexpr const char* FB_ACTION = "fb_action";
  static constexpr const char* FB_NAME = "fb_name";
  static constexpr const char* FB_ID = "fb_id";
  static constexpr const char* FB_PROFILE_PIC_LINK = "fb_profile_pic_link";
  static constexpr const char* FB_FRIENDS_IN_APP = "fb_friends_in_app";
  static constexpr const char* FB_TRANSACTION_TYPE = "fb_transaction_type";
  static constexpr const char* FB_FROM_ID = "fb_from_id";
  static constexpr const char* FB_TO_ID = "fb_to_id";
  static constexpr const char* PRODUCT_NAME = "product_name";

  explicit SocialAnalytics(IAnalytics& analyticsSender) : analytics(analyticsSender) {}

  void LogFacebookLogin(FacebookLoginAction facebookAction, const std::optional<KvLoginUser>& loggedUser,
                        const std::optional<SocialUsers>& userFriends);
  void LogFacebookTransaction(FacebookTransaction transactionType, const std::string& fbFromID,
                              const std::string& fbToID, const std::string& productName);
  void SetUserId(const std::string& userId) { analytics.SetUserId(userId); }
  void SetFriendsInApp(std::size_t count);

 private:
  IAnalytics& analytics;
};

}  // namespace KvKit
