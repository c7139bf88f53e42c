/*
 * Downloads the configuration in an unlimited retry loop that ends with a usable document or an
 * exception.
 */
#include "game/core/config/ConfigDownloader.h"

#include "engine/core/Console.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/async/BackOff.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/core/api/GameApiClient.h"

namespace Gavelon {

Task<> ConfigDownloader::DownloadCurrentConfig() {
  // Drops the previous document, so that IsMaintenanceActive() can't report an old announcement if
  // this download throws.
  document = {};
  const std::string user = KvApp::Auth().GetGameUserId();
  for (BackOff pause(0.2);; co_await pause.Next()) {
    try {
      document = co_await client.GetConfigJson();
      if (document["game"].IsObject() || IsMaintenanceActive()) co_return;
      document = {};
      LogError("The downloaded configuration has no \"game\" section");
    } catch (const RequestFailureException& failure) {
      // Compared with the user at the start, since a login or logout may happen during the wait.
      if (KvApp::Auth().GetGameUserId() != user) throw;
      LogError(failure.what());
    }
  }
}

}  // namespace Gavelon
