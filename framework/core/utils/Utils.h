#pragma once

#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "framework/KvKit.h"

namespace KvKit {

// What CheckInternetConnection asks.
struct InternetProbe {
  std::string Address = "https://example.com/";
  int Timeout = 5;  // seconds
};

// What the program was started with, without its own name. Whoever starts the game fills it in.
struct CommandLine {
  std::vector<std::string> Arguments;
};

class Utils {
 public:
  // The argument after the named one; an error in the log, and the default, when there is none.
  static std::string GetCmdArg(std::string_view name, std::string_view defaultValue);
  static bool GetCmdFlag(std::string_view name);

  // Whether the internet was there when it was last tried: it answers at once, and tries again in the background, once
  // a second at most. Before the first answer it says what the device believes.
  static bool CheckInternetConnection();

  // "HELLO_big_WORLD" is "helloBigWorld".
  static std::string SnakeToCamelCase(std::string_view text);
  static std::string ConcatenateAsCamelCase(std::span<const std::string_view> words);
  static std::string ToUpperFirst(std::string_view text);  // and the rest in lower case
};

}  // namespace KvKit
