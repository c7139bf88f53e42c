#include "game/settings/UserSupportTools.h"

#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/data/Encoding.h"
#include "engine/data/Format.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/localization/Localization.h"
#include "framework/services/login/IKvLogin.h"

namespace Gavelon {

static constexpr char SupportSubject[] = "Support - Lotreign";

namespace {

// The message keeps the language in which it was first written in this run.
struct EmailBodyTemplate {
  static constexpr bool IsSystem = true;

  std::string Text = Localization::Get("SupportEmailDescription") + "\n\n*\n" +
                     Localization::Get("SupportEmailDontDelete") +
                     "\n\n*User Info*\n\n-UserId: {0};\n-Version: {1};\n-OS: {2};\n-Device: {3};\n"
                     "-LoggedToFacebook: {4};\n";
};

}  // namespace

UserInformation UserSupportTools::GenerateUserInfo() {
  const auto& device = System<PlatformInfo>();
  return {.UserId = KvApp::Auth().GetGameUserId(),
          .Version = device.AppVersion,
          .OSInfo = device.OperatingSystem,
          .DeviceModel = device.DeviceModel,
          .LoggedToFacebook = KvApp::Login().IsLoggedIntoSocial() ? "Yes" : "No"};
}

static std::string MailAddress(const UserInformation& user) {
  const std::string body = Format(System<EmailBodyTemplate>().Text, user.UserId, user.Version, user.OSInfo,
                                  user.DeviceModel, user.LoggedToFacebook);
  return Format("mailto:{0}?subject={1}&body={2}", System<SupportAddress>().SupportEmail, PercentEncode(SupportSubject),
                PercentEncode(body));
}

void UserSupportTools::GoToEmailSupport() { System<PlatformInfo>().OpenAddress(MailAddress(GenerateUserInfo())); }

}  // namespace Gavelon
