#pragma once

#include "engine/data/OrderedMap.h"
#include "framework/KvKit.h"

namespace KvKit {

// Amounts by the name of their credit.
using CreditMap = OrderedMap<double>;

// In both functions, a later amount replaces an earlier one of the same name: they are not added up.
namespace ShopUtils {

inline void AddCredits(CreditMap& target, const CreditMap& credits) {
  for (const auto& [name, amount] : credits) target[name] = amount;
}

inline CreditMap ConcatCredits(CreditMap a, const CreditMap& b) {
  AddCredits(a, b);
  return a;
}

}  // namespace ShopUtils

}  // namespace KvKit
