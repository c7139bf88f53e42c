#pragma once

#include <filesystem>

#include "engine/core/Owner.h"
#include "engine/data/Json.h"
#include "vendors/backend/RemoteValues.h"

namespace Vendors {

// The remote configuration over HTTP. What was fetched is kept in a file; without a path it is gone with the app.
class HttpRemoteValues final : public IRemoteValues, public Engine::Owner {
 public:
  explicit HttpRemoteValues(std::filesystem::path remembersIn);

  void SetDefaults(TextsByKey texts) override { defaults = std::move(texts); }
  Engine::Task<> FetchAndActivate() override;
  std::optional<std::string> GetValue(std::string_view key) const override;

 private:
  const std::filesystem::path file;
  TextsByKey defaults;
  Engine::JsonDocument fetched;
};

}  // namespace Vendors
