#pragma once

#include <string>

#include "framework/KvKit.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/login/KvSocialUser.h"

namespace KvKit {

// The logged-in person, as their provider describes them. Save() stores everything but the token.
struct KvLoginUser : KvSocialUser {
  Providers Provider = Providers::None;
  std::string UserId;             // the provider's id of the token's user
  std::string AccessTokenString;  // secret

  static constexpr const char* ID_KEY = "KvLoginUser-Id";
  static constexpr const char* PICTURE_URL_KEY = "KvLoginUser-PictureUrl";
  static constexpr const char* NAME_KEY = "KvLoginUser-Name";
  static constexpr const char* PROVIDER_KEY = "KvLoginUser-Provider";
  static constexpr const char* USER_ID_KEY = "KvLoginUser-UserId";

  bool IsValid() const { return !UserId.empty() && !AccessTokenString.empty(); }
  std::string ToString() const;  // without the token

  void Save() const;
  static KvLoginUser Load();
  static void Clear();  // deletes the stored record
};

}  // namespace KvKit
