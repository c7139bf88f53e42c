#pragma once

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "engine/data/Json.h"
#include "game/Gavelon.h"
#include "game/core/config/ConfigSection.h"

namespace Gavelon {

class GameApiClient;

// Fetches the configuration document, which holds all content and every tunable of the game, and hands its sections to
// their repositories. The loading sequence does so each time the game passes through its router:
//
//   co_await downloader.DownloadCurrentConfig();
//   if (downloader.IsMaintenanceActive()) ...
//   for (const ConfigSection& section : ConfigSections()) downloader.Read(section);
class ConfigDownloader : public Owner {
 public:
  explicit ConfigDownloader(GameApiClient& restClient) : client(restClient) {}

  // Tries until there is a document, waiting 200 ms after the first failure and twice as long after each further one.
  // Fails only when the server asks for another version of the game or is under maintenance.
  Task<> DownloadCurrentConfig();

  bool IsMaintenanceActive() const { return document["maintenance"].Bool(); }

  void Read(const ConfigSection& section) const { ReadSection(section, document); }

 private:
  GameApiClient& client;
  JsonDocument document;
};

}  // namespace Gavelon
