#pragma once

#include <map>
#include <string>
#include <string_view>

#include "engine/core/Task.h"
#include "engine/data/DateTime.h"

namespace Vendors {

enum class FetchStatus { Pending, Success, Failure };

struct LastFetch {
  FetchStatus Status = FetchStatus::Pending;
  std::string FailureReason;  // "Throttled" or "Error"
};

// The hosted backend's remote configuration: texts by key, which the team can change after a release. Fetched values
// survive a restart.
class IRemoteValues {
 public:
  static constexpr bool IsSystem = true;

  using Values = std::map<std::string, std::string, std::less<>>;

  virtual ~IRemoteValues() = default;

  // The values of the keys that have no fetched one.
  virtual void SetDefaults(Values values) = 0;
  // For this long after a successful fetch, another fetch of the same run succeeds without a request.
  virtual void SetMinimumFetchInterval(Engine::TimeSpan interval) = 0;

  // Fetches all values and starts using them. A failed fetch throws and changes nothing.
  virtual Engine::Task<> FetchAndActivate() = 0;
  // Starts using the values of the last successful fetch.
  virtual void Activate() = 0;
  virtual LastFetch GetLastFetch() const = 0;

  // The fetched text, or else the default; empty for a key that has neither.
  virtual std::string GetValue(std::string_view key) const = 0;
};

}  // namespace Vendors
