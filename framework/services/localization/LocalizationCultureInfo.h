#pragma once

#include <span>
#include <string_view>

#include "framework/KvKit.h"

namespace KvKit {

// A language that a device can speak: its English name, and the code by which the device calls it.
struct LocalizationCultureInfo {
  std::string_view FullName;
  std::string_view Name;

  static std::span<const LocalizationCultureInfo> AllCultureInfos();
  static const LocalizationCultureInfo* Current();  // the device's language; none when it isn't listed
  static const LocalizationCultureInfo& English();
};

}  // namespace KvKit
