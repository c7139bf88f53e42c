#include "framework/services/login/KvSocialUser.h"

#include "engine/assets/PictureFile.h"
#include "engine/data/Format.h"
#include "framework/services/login/KvLoginUser.h"
#include "framework/services/login/KvSocialRequest.h"

namespace KvKit {

// These texts are logged, so they show only whether a secret or personal value is present.
static std::string_view Mask(const std::string& value) { return value.empty() ? "" : "***"; }

std::string KvSocialUser::ToString() const {
  return Format("[KvSocialUser: Id={0}, PictureUrl={1}, Name={2}]", Id, Mask(PictureUrl), Mask(Name));
}

static Task<PicturePtr> Download(std::string url) { co_return (co_await DownloadPicture(url)).value_or(nullptr); }

Task<PicturePtr> KvSocialUser::FetchPictureTexture() const { return Download(PictureUrl); }

std::string KvLoginUser::ToString() const {
  return Format("[KvLoginUser: AccessTokenString={0}, UserId={1}, Id={2}, PictureUrl={3}, Name={4}]",
                Mask(AccessTokenString), UserId, Id, Mask(PictureUrl), Mask(Name));
}

std::string KvSocialRequest::ToString() const {
  return Format(
      "[KvSocialRequest: objectId={0}, requestTitle={1}, optRequestMessage={2}, optRequestData={3}, requestId={4}, "
      "from={5}, to={6}, createdTime={7}]",
      objectId, requestTitle, Mask(requestMessage), Mask(requestData), requestId, from.ToString(), to.ToString(),
      createdTime);
}

}  // namespace KvKit
