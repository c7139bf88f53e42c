#pragma once

#include <filesystem>
#include <optional>
#include <utility>

#include "engine/core/Owner.h"
#include "engine/data/Json.h"
#include "vendors/backend/RemoteValues.h"

namespace Vendors {

// The remote configuration over HTTP. Fetched values are stored in a file; with an empty path nothing is stored.
class HttpRemoteValues final : public IRemoteValues, public Engine::Owner {
 public:
  explicit HttpRemoteValues(std::filesystem::path cacheFile);

  void SetDefaults(Values values) override { defaults = std::move(values); }
  void SetMinimumFetchInterval(Engine::TimeSpan interval) override { minimumFetchInterval = interval; }
  Engine::Task<> FetchAndActivate() override;
  void Activate() override { active = fetched; }
  LastFetch GetLastFetch() const override { return lastFetch; }
  std::string GetValue(std::string_view key) const override;

 private:
  bool IsFresh() const;
  Engine::Task<> Fetch();
  void Store(const std::string& json) const;

  const std::filesystem::path file;
  Values defaults;
  Engine::JsonDocument fetched;
  Engine::JsonDocument active;
  LastFetch lastFetch;
  std::optional<double> fetchedAt;  // Clock::RealTime
  Engine::TimeSpan minimumFetchInterval = Engine::TimeSpan::FromHours(1);
};

}  // namespace Vendors
