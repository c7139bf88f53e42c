#pragma once

#include <string>
#include <string_view>

#include "engine/core/Task.h"

namespace Vendors {

// The hosted backend's remote configuration: texts by key, which the team can change after a release. Fetched values
// survive a restart.
class IRemoteValues {
 public:
  static constexpr bool IsSystem = true;

  virtual ~IRemoteValues() = default;

  // Fetches all values and starts using them. A failed fetch throws and changes nothing.
  virtual Engine::Task<> FetchAndActivate() = 0;

  // The fetched text; empty for a key that has none.
  virtual std::string GetValue(std::string_view key) const = 0;
};

}  // namespace Vendors
