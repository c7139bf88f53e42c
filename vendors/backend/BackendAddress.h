#pragma once

#include <string>

namespace Vendors {

// Where the hosted backend answers: scheme and host, without a slash at the end. A system of the running game.
struct BackendAddress {
  std::string Url = "https://backend.example";
};

}  // namespace Vendors
