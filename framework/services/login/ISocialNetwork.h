#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/Task.h"
#include "framework/KvKit.h"
#include "framework/services/login/KvLoginUser.h"
#include "framework/services/login/KvSocialRequest.h"

namespace KvKit {

struct SocialLoginResult {
  bool Success = false;
  std::optional<KvLoginUser> LoggedUser;
  std::string Message;  // empty when the player has cancelled
};

struct AppConnectionStatus {
  bool StillConnected = false;
  std::string Message;
};

// The contents of a gift, or of a request for one.
struct SocialMessage {
  std::string RequestMessage;
  std::string ObjectId;
  std::string RequestData;
  std::string RequestTitle;
};

using SocialUsers = std::vector<KvSocialUser>;
using SocialRequests = std::map<RequestType, std::vector<KvSocialRequest>>;

// The Facebook session, friends, and requests between friends. Nothing here throws: a failure is logged, and the result
// is false or empty.
//
//   if (const auto friends = co_await social.GetFriends()) Show(*friends);
class ISocialNetwork {
 public:
  virtual ~ISocialNetwork() = default;

  virtual bool IsAvailable() const = 0;  // logged in and online
  virtual bool IsLoggedIn() const = 0;

  virtual Task<SocialLoginResult> Login() = 0;
  // Finishes when the session has ended. `loggedUser` is the user who is leaving, for analytics.
  virtual Task<> Logout(std::optional<KvLoginUser> loggedUser) = 0;
  // Whether the session holds. Only Facebook's own response that the access token is no longer valid ends it: another
  // error, the login page of a hotel's network or no response at all says nothing about the session.
  virtual Task<AppConnectionStatus> FetchAppConnectionStatus() = 0;

  virtual Task<std::optional<KvSocialUser>> FetchUserData(std::string userId) = 0;  // "me" is the logged-in user
  virtual Task<std::optional<SocialUsers>> GetFriends() = 0;                        // cached for the session
  virtual Task<std::optional<SocialUsers>> FetchFriends() = 0;
  virtual const std::optional<SocialRequests>& CachedRequests() const = 0;
  virtual Task<std::optional<SocialRequests>> FetchSocialRequests() = 0;

  // The recipients are `toUsers`, or friends whom the player picks in Facebook's dialog.
  virtual Task<bool> SendGift(SocialMessage message) = 0;
  virtual Task<bool> SendGiftToUser(SocialMessage message, SocialUsers toUsers) = 0;
  virtual Task<bool> AskForGift(SocialMessage message) = 0;
  virtual Task<bool> AskForGiftToUser(SocialMessage message, SocialUsers toUsers) = 0;

  virtual Task<bool> DeleteRequest(KvSocialRequest request) = 0;
  virtual Task<bool> DeleteRequest(std::vector<KvSocialRequest> requests) = 0;
  virtual Task<bool> ClaimGift(std::vector<KvSocialRequest> gifts) = 0;
  // Sends a gift to the friends who asked for one.
  virtual Task<bool> AcceptSolicitation(std::vector<KvSocialRequest> solicitations, SocialMessage message) = 0;
};

}  // namespace KvKit
