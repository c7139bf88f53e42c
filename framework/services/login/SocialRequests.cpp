#include <algorithm>

#include "engine/data/Format.h"
#include "engine/data/Record.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/services/login/KvSocial.h"

// Gifts between friends, and requests for gifts.

namespace KvKit {

std::string_view KvSocialRequest::GetFacebookRequestType(RequestType type) {
  switch (type) {
    case RequestType::ASKFOR:
      return "askfor";
    case RequestType::SEND:
      return "send";
    case RequestType::INVITE:
      return "invite";
    case RequestType::OTHER:
      break;
  }
  return "";
}

RequestType KvSocialRequest::GetRequestTypeByFacebook(std::string_view actionType) {
  for (const RequestType type : {RequestType::ASKFOR, RequestType::SEND, RequestType::INVITE})
    if (GetFacebookRequestType(type) == actionType) return type;
  return RequestType::OTHER;
}

static KvSocialRequest ParseRequest(JsonNode request) {
  return {.objectId = request["object"]["id"].Text(),
          .requestTitle = request["object"]["title"].Text(),
          .requestMessage = request["message"].Text(),
          .requestData = request["data"].Text(),
          .requestId = request["id"].Text(),
          .from = KvSocial::ParseUser(request["from"]),
          .to = KvSocial::ParseUser(request["to"]),
          .requestType = KvSocialRequest::GetRequestTypeByFacebook(request["action_type"].Text()),
          .createdTime = DateTime::Parse(request["created_time"].Text()).value_or(DateTime())};
}

Task<std::optional<SocialRequests>> KvSocial::FetchSocialRequests() {
  const auto response = co_await QueryGraph(
      "me?fields=apprequests.fields(action_type,object,message,data,id,from.fields(id,name,picture),"
      "to.fields(id,name,picture.fields(url)),created_time)",
      "error fetching social requests: {0}");
  cachedRequests.reset();
  if (!response) co_return std::nullopt;
  cachedRequests = {
      {RequestType::ASKFOR, {}}, {RequestType::SEND, {}}, {RequestType::INVITE, {}}, {RequestType::OTHER, {}}};
  for (JsonNode each : (*response)["apprequests"]["data"].Items()) {
    KvSocialRequest request = ParseRequest(each);
    if (request.from.Id.empty() || request.requestType == RequestType::OTHER)
      DeleteRequest(std::move(request));  // the game can't handle it
    else
      (*cachedRequests)[request.requestType].push_back(std::move(request));
  }
  co_return cachedRequests;
}

Task<bool> KvSocial::SendGift(SocialMessage message) {
  return SendAppRequest(FacebookTransaction::Send, std::move(message), std::nullopt);
}
Task<bool> KvSocial::SendGiftToUser(SocialMessage message, SocialUsers toUsers) {
  return SendAppRequest(FacebookTransaction::Send, std::move(message), std::move(toUsers));
}
Task<bool> KvSocial::AskForGift(SocialMessage message) {
  return SendAppRequest(FacebookTransaction::Ask, std::move(message), std::nullopt);
}
Task<bool> KvSocial::AskForGiftToUser(SocialMessage message, SocialUsers toUsers) {
  return SendAppRequest(FacebookTransaction::Ask, std::move(message), std::move(toUsers));
}

Task<bool> KvSocial::SendAppRequest(FacebookTransaction transaction, SocialMessage message,
                                    std::optional<SocialUsers> toUsers) {
  const bool isGift = transaction == FacebookTransaction::Send;
  const std::string problem = isGift ? "Error sending gift: " : "Error asking for gift: ";
  if (!IsAvailable()) {
    KvDebug::LogError(problem + "facebook not available.", "KvSocial");
    co_return false;
  }
  Vendors::FacebookAppRequest request{.Message = message.RequestMessage,
                                      .ActionType = isGift ? "send" : "askfor",
                                      .ObjectId = message.ObjectId,
                                      .Data = message.RequestData,
                                      .Title = message.RequestTitle};
  if (toUsers) {
    request.To.emplace();
    for (const KvSocialUser& user : *toUsers) request.To->push_back(user.Id);
  }
  const Vendors::FacebookAppRequestResult response = co_await facebook.SendAppRequest(request);
  if (!response.Error.empty()) KvDebug::LogError(problem + response.Error, "KvSocial");
  if (!response.Error.empty() || response.IsCancelled) co_return false;
  const std::string sender = facebook.CurrentToken().value_or(Vendors::FacebookToken()).UserId;
  for (const std::string& id : response.To)
    socialAnalytics.LogFacebookTransaction(transaction, sender, id, message.ObjectId);
  co_return true;
}

Task<bool> KvSocial::DeleteRequest(KvSocialRequest request) { return DeleteFromGraph(request.requestId); }

Task<bool> KvSocial::DeleteRequest(std::vector<KvSocialRequest> requests) {
  std::vector<std::string> ids;
  for (const KvSocialRequest& each : requests) ids.push_back(each.requestId);
  return DeleteFromGraph("?ids=" + ToJson(ids, {.Layout = JsonLayout::Quoted}));
}

Task<bool> KvSocial::DeleteFromGraph(std::string path) {
  const Vendors::GraphResponse response = co_await facebook.Graph("DELETE", path);
  if (!response.Error.empty()) KvDebug::LogError(Format("Error deleting request: {0}", response.Error), "KvSocial");
  co_return response.Error.empty() && !response.IsCancelled;
}

bool KvSocial::CanHandle(const std::vector<KvSocialRequest>& requests, RequestType type, const char* problem) const {
  const bool areRight = std::ranges::all_of(requests, [&](auto& each) { return each.requestType == type; });
  if (IsAvailable() && areRight) return true;
  KvDebug::LogError(IsAvailable() ? problem : "Error claiming gift: facebook not available.", "KvSocial");
  return false;
}

Task<bool> KvSocial::ClaimGift(std::vector<KvSocialRequest> gifts) {
  if (!CanHandle(gifts, RequestType::SEND, "Not all requests are gifts")) co_return false;
  if (!co_await DeleteRequest(gifts)) co_return false;
  for (const KvSocialRequest& gift : gifts)
    socialAnalytics.LogFacebookTransaction(FacebookTransaction::Claim, gift.from.Id, gift.to.Id, gift.objectId);
  co_return true;
}

Task<bool> KvSocial::AcceptSolicitation(std::vector<KvSocialRequest> solicitations, SocialMessage message) {
  if (!CanHandle(solicitations, RequestType::ASKFOR, "Not all requests are solicitations")) co_return false;
  if (!co_await DeleteRequest(solicitations)) {
    KvDebug::LogError("Error deleting solicitations before send gifts", "KvSocial");
    co_return false;
  }
  SocialUsers friends;
  for (const KvSocialRequest& each : solicitations) friends.push_back(each.from);
  if (!co_await SendGiftToUser(message, std::move(friends))) {
    KvDebug::LogError("Error sending gifts...", "KvSocial");
    co_return false;
  }
  for (const KvSocialRequest& each : solicitations)
    socialAnalytics.LogFacebookTransaction(FacebookTransaction::Accept, each.from.Id, each.to.Id, message.ObjectId);
  co_return true;
}

}  // namespace KvKit
