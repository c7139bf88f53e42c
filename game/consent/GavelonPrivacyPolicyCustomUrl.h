#pragma once

#include "engine/core/Runtime.h"
#include "framework/services/consent/IPrivacyPolicyCustomUrl.h"
#include "game/Gavelon.h"
#include "game/core/api/Endpoints.h"

namespace Gavelon {

// The addresses of the game's legal pages.
class GavelonPrivacyPolicyCustomUrl final : public IPrivacyPolicyCustomUrl {
 public:
  std::string CHILDREN_PRIVACY_POLICY_URL() const override { return PageOf("/childrens-privacy-policy"); }
  std::string PRIVACY_POLICY_URL() const override { return PageOf("/privacy-policy"); }
  std::string TERMS_OF_SERVICE_URL() const override { return PageOf("/terms-of-service"); }

 private:
  static std::string PageOf(const char* path) {
    return System<GameServers>().LegalPages + path + "?app={0}&locale={1}";
  }
};

}  // namespace Gavelon
