#pragma once

#include <string>

#include "engine/assets/Picture.h"
#include "engine/core/Task.h"
#include "framework/KvKit.h"

namespace KvKit {

// A person on the social network.
struct KvSocialUser {
  std::string Id;
  std::string PictureUrl;
  std::string Name;

  std::string ToString() const;
  Task<PicturePtr> FetchPictureTexture() const;  // null when the download fails
};

}  // namespace KvKit
