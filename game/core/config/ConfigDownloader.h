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

  // Retries until it has a document with a "game" section, or one that announces maintenance. The pauses start at 200
  // ms and double. Throws a ServerStateException, or the last RequestFailureException when the game user has been
  // logged out or replaced: no retry could succeed then.
  Task<> DownloadCurrentConfig();

  bool IsMaintenanceActive() const { return document["maintenance"].Bool(); }

  void Read(const ConfigSection& section) const { ReadSection(section, document); }

 private:
  GameApiClient& client;
  JsonDocument document;
};

}  // namespace Gavelon
