#pragma once

#include <string>

#include "framework/KvKit.h"

namespace KvKit {

// The part of the cloud saves that the login module needs: it reports the game user after every login and logout.
class ICloudSaveUser {
 public:
  virtual ~ICloudSaveUser() = default;
  virtual void SetUserId(const std::string& gameUserId) = 0;  // empty: there is none
};

}  // namespace KvKit
