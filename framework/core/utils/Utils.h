#pragma once

#include <span>
#include <string>
#include <string_view>

#include "framework/KvKit.h"

namespace KvKit {

// What CheckInternetConnection asks.
struct InternetProbe {
  std::string Address = "https://example.com/";
  int Timeout = 5;  // seconds
};

class Utils {
 public:
  // Whether the internet was there when it was last tried: it answers at once, and tries again in the background, once
  // a second at most. Before the first answer it says what the device believes.
  static bool CheckInternetConnection();

  // "HELLO_big_WORLD" is "helloBigWorld".
  static std::string SnakeToCamelCase(std::string_view text);
  static std::string ConcatenateAsCamelCase(std::span<const std::string_view> words);
  static std::string ToUpperFirst(std::string_view text);  // and the rest in lower case
};

}  // namespace KvKit
