#pragma once

#include "framework/KvKit.h"

namespace KvKit {

// The player's privacy consent, and the legal pages that explain it. A player who hasn't answered has not consented.
class IPrivacyPolicy {
 public:
  virtual ~IPrivacyPolicy() = default;

  virtual bool HasConsented() const = 0;
  virtual void SetConsent(bool agree) = 0;  // stored at once and sent to analytics

  virtual void OpenPrivacyPolicy() = 0;  // in the browser
  virtual void OpenTermsOfService() = 0;
};

}  // namespace KvKit
