#pragma once

#include <span>
#include <string_view>

#include "framework/KvKit.h"

namespace KvKit {

// A device language: its English name and its code.
struct LocalizationCultureInfo {
  std::string_view FullName;
  std::string_view Name;

  static std::span<const LocalizationCultureInfo> AllCultureInfos();
  static const LocalizationCultureInfo* Current();  // the device's language; null when it isn't listed
  static const LocalizationCultureInfo& English();
};

}  // namespace KvKit
