#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Task.h"

namespace Vendors {

using TextsByKey = std::map<std::string, std::string, std::less<>>;

// The hosted backend's remote configuration: texts by key, which its makers change while the app is out. What was
// fetched once stays over a restart.
class IRemoteValues {
 public:
  virtual ~IRemoteValues() = default;

  // What keys say that were never fetched.
  virtual void SetDefaults(TextsByKey texts) = 0;

  // Fetches all values anew; they count from then on. What fails throws, and changes nothing.
  virtual Engine::Task<> FetchAndActivate() = 0;

  // The fetched text, or the default; nothing for a key that has neither.
  virtual std::optional<std::string> GetValue(std::string_view key) const = 0;
};

}  // namespace Vendors
