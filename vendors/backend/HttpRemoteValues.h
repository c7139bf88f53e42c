#pragma once

#include <filesystem>

#include "engine/core/Owner.h"
#include "engine/data/Json.h"
#include "vendors/backend/RemoteValues.h"

namespace Vendors {

// The remote configuration over HTTP. Fetched values are stored in a file; with an empty path nothing is stored.
class HttpRemoteValues final : public IRemoteValues, public Engine::Owner {
 public:
  explicit HttpRemoteValues(std::filesystem::path cacheFile);

  Engine::Task<> FetchAndActivate() override;
  std::string GetValue(std::string_view key) const override { return fetched[key].Text(); }

 private:
  const std::filesystem::path file;
  Engine::JsonDocument fetched;
};

}  // namespace Vendors
