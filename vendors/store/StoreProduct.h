#pragma once

#include <string>

namespace Vendors {

// A product as the device's app store describes it.
struct StoreProduct {
  std::string Id;
  double Price = 0;  // in the player's currency
  std::string CurrencyCode;
};

}  // namespace Vendors
