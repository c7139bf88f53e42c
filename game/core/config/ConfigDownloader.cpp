#include "game/core/config/ConfigDownloader.h"

#include "engine/core/Console.h"
#include "engine/data/Format.h"
#include "engine/data/Text.h"
#include "framework/core/async/BackOff.h"
#include "game/core/api/GameApiClient.h"

namespace Gavelon {

Task<> ConfigDownloader::DownloadCurrentConfig() {
  document = {};
  for (BackOff pause(0.2);; co_await pause.Next()) {
    try {
      document = co_await client.GetConfigJson();
      if (document) co_return;
      LogError("The downloaded configuration is empty");
    } catch (const RequestFailureException& failure) {
      LogError(failure.what());
    }
  }
}

void ConfigDownloader::Read(const ConfigSection& section) const {
  if (section.rules.keepsFirst && section.isFilled()) return;
  const auto names = Split(section.path, '/');
  if (section.rules.isOptional && !document[names.front()]) return;

  JsonNode node = document.Root();
  for (std::string_view name : names) node = node[name];
  if (!node) LogError(Format("Failed to parse {0} config!", section.record));
  section.read(node);
}

}  // namespace Gavelon
