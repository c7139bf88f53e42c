#pragma once

#include <string>

#include "framework/KvKit.h"

namespace KvKit {

// Cloud saves. They belong to the signed-in game user.
class ICloudSaveServices {
 public:
  virtual ~ICloudSaveServices() = default;
  virtual void SetUserId(const std::string& gameUserId) = 0;  // empty: there is none
};

// For a game that keeps nothing in the cloud.
class NoCloudSaves final : public ICloudSaveServices {
 public:
  void SetUserId(const std::string&) override {}
};

}  // namespace KvKit
