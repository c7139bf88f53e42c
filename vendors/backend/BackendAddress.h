#pragma once

#include <string>

namespace Vendors {

// The hosted backend's scheme and host, without a trailing slash.
struct BackendAddress {
  static constexpr bool IsSystem = true;

  std::string Url = "https://backend.example";
};

}  // namespace Vendors
