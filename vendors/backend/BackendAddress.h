#pragma once

#include <string>

namespace Vendors {

// The hosted backend's scheme and host, without a trailing slash.
struct BackendAddress {
  std::string Url = "https://backend.example";
};

}  // namespace Vendors
