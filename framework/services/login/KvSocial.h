#pragma once

#include "engine/core/Owner.h"
#include "engine/core/Runtime.h"
#include "engine/data/Json.h"
#include "framework/KvKit.h"
#include "framework/core/app/IKvAppComponent.h"
#include "framework/services/login/ISocialNetwork.h"
#include "framework/services/login/SocialAnalytics.h"
#include "vendors/facebook/Facebook.h"

namespace KvKit {

class KvSocial final : public ISocialNetwork, public IKvAppComponent, public Owner {
 public:
  explicit KvSocial(SocialAnalytics& analyticsSender) : socialAnalytics(analyticsSender) {}

  void Shutdown() override { ClearCache(); }

  bool IsAvailable() const override;
  bool IsLoggedIn() const override { return facebook.IsLoggedIn(); }
  Task<SocialLoginResult> Login() override;
  Task<> Logout(std::optional<KvLoginUser> loggedUser) override;
  Task<AppConnectionStatus> FetchAppConnectionStatus() override;
  Task<std::optional<KvSocialUser>> FetchUserData(std::string userId) override;
  Task<std::optional<SocialUsers>> GetFriends() override;
  Task<std::optional<SocialUsers>> FetchFriends() override;
  const std::optional<SocialRequests>& CachedRequests() const override { return cachedRequests; }
  Task<std::optional<SocialRequests>> FetchSocialRequests() override;

  Task<bool> SendGift(SocialMessage message) override;
  Task<bool> SendGiftToUser(SocialMessage message, SocialUsers toUsers) override;
  Task<bool> AskForGift(SocialMessage message) override;
  Task<bool> AskForGiftToUser(SocialMessage message, SocialUsers toUsers) override;
  Task<bool> DeleteRequest(KvSocialRequest request) override;
  Task<bool> DeleteRequest(std::vector<KvSocialRequest> requests) override;
  Task<bool> ClaimGift(std::vector<KvSocialRequest> gifts) override;
  Task<bool> AcceptSolicitation(std::vector<KvSocialRequest> solicitations, SocialMessage message) override;

  std::optional<SocialUsers>& CachedFriends() { return cachedFriends; }
  void ClearCache();
  static KvSocialUser ParseUser(JsonNode user);

 private:
  // The response to a Graph query. On failure, returns nothing and logs `errorFormat`: {0} is the reason, {1} the error
  // that Facebook has sent.
  Task<std::optional<JsonDocument>> QueryGraph(std::string path, std::string errorFormat);
  Task<bool> SendAppRequest(FacebookTransaction transaction, SocialMessage message, std::optional<SocialUsers> toUsers);
  Task<bool> DeleteFromGraph(std::string path);
  bool CanHandle(const std::vector<KvSocialRequest>& requests, RequestType type, const char* problem) const;

  SocialAnalytics& socialAnalytics;
  Vendors::IFacebook& facebook = System<Vendors::IFacebook>();
  std::optional<SocialRequests> cachedRequests;
  std::optional<SocialUsers> cachedFriends;
};

}  // namespace KvKit
