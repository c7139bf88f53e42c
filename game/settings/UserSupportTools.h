#pragma once

#include <string>

#include "game/Gavelon.h"

namespace Gavelon {

// The address that players write to.
struct SupportAddress {
  static constexpr bool IsSystem = true;

  std::string SupportEmail = "support@lotreign.example";
};

// What the support needs to know of the player.
struct UserInformation {
  std::string UserId;
  std::string Version;
  std::string OSInfo;
  std::string DeviceModel;
  std::string LoggedToFacebook;  // "Yes" or "No"
};

struct UserSupportTools {
  // Opens the device's mail program with a message to the support.
  static void GoToEmailSupport();
  static UserInformation GenerateUserInfo();
};

}  // namespace Gavelon
