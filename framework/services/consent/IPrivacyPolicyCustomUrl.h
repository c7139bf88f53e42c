#pragma once

#include <string>

#include "framework/KvKit.h"

namespace KvKit {

// The addresses of the game's own legal pages, with {0} for the app's bundle id and {1} for the device's language.
class IPrivacyPolicyCustomUrl {
 public:
  virtual ~IPrivacyPolicyCustomUrl() = default;
  virtual std::string CHILDREN_PRIVACY_POLICY_URL() const = 0;
  virtual std::string PRIVACY_POLICY_URL() const = 0;
  virtual std::string TERMS_OF_SERVICE_URL() const = 0;
};

}  // namespace KvKit
