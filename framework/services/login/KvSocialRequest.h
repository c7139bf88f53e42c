#pragma once

#include <string>
#include <string_view>

#include "engine/data/DateTime.h"
#include "framework/KvKit.h"
#include "framework/services/login/KvSocialUser.h"

namespace KvKit {

enum class RequestType { ASKFOR = 0, SEND = 1, INVITE = 2, OTHER = 3 };

// A request that a friend has sent through the social network: a gift, a request for a gift, or an invitation.
struct KvSocialRequest {
  std::string objectId;
  std::string requestTitle;
  std::string requestMessage;
  std::string requestData;
  std::string requestId;
  KvSocialUser from;
  KvSocialUser to;
  RequestType requestType = RequestType::OTHER;
  DateTime createdTime;

  std::string ToString() const;

  // The types as Facebook names them: "askfor", "send", "invite"; anything else is OTHER.
  static std::string_view GetFacebookRequestType(RequestType type);
  static RequestType GetRequestTypeByFacebook(std::string_view actionType);
};

}  // namespace KvKit
