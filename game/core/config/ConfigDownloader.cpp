#include "game/core/config/ConfigDownloader.h"

#include "engine/core/Console.h"
#include "framework/core/async/BackOff.h"
#include "game/core/api/GameApiClient.h"

namespace Gavelon {

Task<> ConfigDownloader::DownloadCurrentConfig() {
  document = {};
  for (BackOff pause(0.2);; co_await pause.Next()) {
    try {
      document = co_await client.GetConfigJson();
      if (document["game"].IsObject() || IsMaintenanceActive()) co_return;
      document = {};
      LogError("The downloaded configuration has no \"game\" section");
    } catch (const RequestFailureException& failure) {
      LogError(failure.what());
    }
  }
}

}  // namespace Gavelon
