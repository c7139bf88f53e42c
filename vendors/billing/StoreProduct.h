#pragma once

#include <string>

namespace Vendors {

enum class StoreProductType { Consumable, NonConsumable, Subscription };

// A product as the device's app store describes it.
struct StoreProduct {
  std::string Id;
  double Price = 0;  // in the player's currency
  std::string CurrencyCode;
  std::string PriceText;  // with the currency's sign, as the player reads it
  std::string Title;
  StoreProductType Type = StoreProductType::Consumable;
  bool IsForSale = true;
  bool IsOwned = false;
};

}  // namespace Vendors
