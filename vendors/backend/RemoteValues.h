#pragma once

#include <string>
#include <string_view>

#include "engine/core/Task.h"

namespace Vendors {

// The hosted backend's remote configuration: texts by key, which its makers change while the app is out. What was
// fetched once stays over a restart.
class IRemoteValues {
 public:
  virtual ~IRemoteValues() = default;

  // Fetches all values anew; they count from then on. What fails throws, and changes nothing.
  virtual Engine::Task<> FetchAndActivate() = 0;

  // The fetched text; empty for a key that has none.
  virtual std::string GetValue(std::string_view key) const = 0;
};

}  // namespace Vendors
