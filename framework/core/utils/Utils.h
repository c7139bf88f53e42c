#pragma once

#include <concepts>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Console.h"
#include "engine/core/Vector.h"
#include "engine/data/Format.h"
#include "framework/KvKit.h"

namespace KvKit {

// The request that CheckInternetConnection sends. Any 2xx status means that the device is connected.
struct InternetProbe {
  static constexpr bool IsSystem = true;

  std::string Address = "https://example.com/";
  int Timeout = 5;  // seconds
};

// The program's arguments, without its own name. The code that launches the game fills them in.
struct CommandLine {
  static constexpr bool IsSystem = true;

  std::vector<std::string> Arguments;
};

class Utils {
 public:
  // The argument that follows the named one. When there is none, logs an error and returns the default. The arguments
  // up to the named one are printed on the console, so pass secrets with SecretSetting instead.
  static std::string GetCmdArg(std::string_view name, std::string_view defaultValue);
  static bool GetCmdFlag(std::string_view name);

  static float GetiOSVersion() { return 0; }  // this build doesn't run on iOS

  // Returns the result of the last check at once, and starts a new check in the background at most once a second. Until
  // the first check has finished, it returns the device's own network flag.
  static bool CheckInternetConnection();

  // What the main camera shows, in world units: half of its width and height, and its corners. Without an orthographic
  // main camera, these log an error and return 0.
  static Vector2 GetCameraExtents();
  static Vector2 GetCameraBoundsMin() { return GetCameraExtents() * -1; }  // a camera looks at the world's origin
  static Vector2 GetCameraBoundsMax() { return GetCameraExtents(); }

  // Prints values on the engine's console, each followed by a blank. A text alone is a message, and is not printed:
  // messages go to KvDebug.
  template <class... Values>
  static void DebugLog(const Values&... values) {
    if constexpr (sizeof...(values) != 1 || !(std::convertible_to<const Values&, std::string_view> && ...))
      LogInfo((std::string() + ... + Format("{0} ", values)));
  }
  // These print nothing either: use KvDebug::LogWarning and KvDebug::LogError.
  static void DebugLogWarning(std::string_view) {}
  static void DebugLogError(std::string_view) {}

  // "HELLO_big_WORLD" is "helloBigWorld".
  static std::string SnakeToCamelCase(std::string_view text);
  static std::string ConcatenateAsCamelCase(std::span<const std::string_view> words);
  static std::string ToUpperFirst(std::string_view text);  // and the rest in lower case
};

}  // namespace KvKit
