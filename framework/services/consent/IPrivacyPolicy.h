#pragma once

#include "framework/KvKit.h"

namespace KvKit {

// The player's answer to the question for consent, and the pages that explain it. Without an answer nobody has
// consented.
class IPrivacyPolicy {
 public:
  virtual ~IPrivacyPolicy() = default;

  virtual bool HasAnswered() const = 0;
  virtual bool HasConsented() const = 0;
  virtual void SetConsent(bool agree) = 0;  // stored at once, and reported

  virtual void OpenPrivacyPolicy() = 0;  // in the browser
  virtual void OpenTermsOfService() = 0;
};

}  // namespace KvKit
