/*
 * Answers small questions about the network, the command line, the camera and text. Most functions
 * work from their arguments and the current systems alone. The connection check also keeps state
 * in the InternetConnection system, where a background probe stores its result for later calls.
 */
#include "framework/core/utils/Utils.h"

#include <algorithm>
#include <optional>

#include "engine/core/Clock.h"
#include "engine/core/Owner.h"
#include "engine/core/Runtime.h"
#include "engine/data/Text.h"
#include "engine/net/Http.h"
#include "engine/ui/Camera.h"
#include "engine/ui/Display.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/web/WebRequests.h"

namespace KvKit {

namespace {

class InternetConnection : public Owner {
 public:
  static constexpr bool IsSystem = true;

  // The probe is cancelled while the members it writes to still exist. The base class is destroyed
  // only after them.
  ~InternetConnection() { CancelAll(); }

  bool Check() {
    const double now = System<Clock>().RealTime();
    // A new probe needs both the last one to be finished and a second to have passed since it
    // began. A slow request is therefore not overtaken by another, and as nextProbe begins at 0,
    // the first call may probe at once.
    if (probe.IsFinished() && now >= nextProbe) {
      nextProbe = now + 1;
      probe = Probe();
    }
    // Until a probe has stored a result, the optional is empty and the device's own status is
    // used.
    return isOnline.value_or(WebRequests::GetInternetStatus() == InternetStatus::Online);
  }

 private:
  Task<> Probe() {
    const auto& [address, timeout] = System<InternetProbe>();
    const HttpResponse response = co_await System<IHttp>().Send({.Url = address, .Timeout = timeout});
    isOnline = response.HasSucceeded();
  }

  Task<> probe;
  double nextProbe = 0;
  std::optional<bool> isOnline;
};

}  // namespace

bool Utils::CheckInternetConnection() { return System<InternetConnection>().Check(); }

std::string Utils::GetCmdArg(std::string_view name, std::string_view defaultValue) {
  const auto& arguments = System<CommandLine>().Arguments;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    LogInfo(Format("args[{0}] {1}", i, arguments[i]));
    // A name at the very end has no value after it, so the search runs out and the default is
    // returned.
    if (arguments[i] == name && i + 1 < arguments.size()) return arguments[i + 1];
  }
  KvDebug::LogError(Format("Error getting cmd arg {0}", name));
  return std::string(defaultValue);
}

bool Utils::GetCmdFlag(std::string_view name) { return std::ranges::count(System<CommandLine>().Arguments, name) > 0; }

Vector2 Utils::GetCameraExtents() {
  const Camera* camera = Camera::Main();
  if (!camera) {
    KvDebug::LogError("Camera is not orthographic!");
    return {};
  }
  const Vector2 screen = System<Display>().Size;
  // OrthographicSize is half the height, and the width follows the screen's shape. A size of 8 on
  // a screen of 500 by 1000 gives 4 by 8.
  return Vector2{screen.x / screen.y, 1} * camera->OrthographicSize;
}

std::string Utils::ToUpperFirst(std::string_view text) {
  // The first character may take several bytes, as "é" does in UTF-8, so the rest begins after its
  // size and not at index 1.
  const std::string_view first = FirstCharacters(text, 1);
  return ToUpper(first) + ToLower(text.substr(first.size()));
}

std::string Utils::ConcatenateAsCamelCase(std::span<const std::string_view> words) {
  if (words.empty()) {
    KvDebug::LogError("[Kv] [Utils] - ConcatenateAsCameCase: empty stringArray");
    return "";
  }
  std::string text = ToLower(words.front());
  for (const std::string_view word : words.subspan(1)) text += ToUpperFirst(word);
  return text;
}

// Empty parts between two underscores add nothing: "a__b" gives "aB".
std::string Utils::SnakeToCamelCase(std::string_view text) { return ConcatenateAsCamelCase(Split(text, '_')); }

}  // namespace KvKit
