#include "app/Options.h"

#include <algorithm>
#include <cstdlib>
#include <iostream>
#include <string_view>

namespace {

constexpr std::string_view usage =
    "auction-game [options]\n"
    "  --no-window              draws into memory only\n"
    "  --size WIDTHxHEIGHT      of the window, in pixels\n"
    "  --seconds N              ends by itself after so long\n"
    "  --screenshot FILE.png    what was to be seen at the end\n"
    "  --server ADDRESS         game services that run elsewhere, such as http://127.0.0.1:8080\n"
    "  --missing-content N      asks the player to download so many megabytes first\n";

bool TakeSize(Engine::ScreenSettings& screen, const char* value) {
  constexpr int most = 16384;
  return std::sscanf(value, "%dx%d", &screen.Width, &screen.Height) == 2 && std::min(screen.Width, screen.Height) > 0 &&
         std::max(screen.Width, screen.Height) <= most;
}

// Takes the value of an option; false when it isn't one.
bool Take(Options& options, std::string_view name, const char* value) {
  if (name == "--screenshot")
    options.Screenshot = value;
  else if (name == "--server")
    options.Server = value;
  else if (name == "--seconds")
    options.Seconds = std::atof(value);
  else if (name == "--missing-content")
    options.MissingMegabytes = std::atof(value);
  else
    return name == "--size" && TakeSize(options.Screen, value);
  return true;
}

}  // namespace

Options Options::Read(int count, char** words) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = words[i];
    if (name == "--no-window") {
      options.Screen.HasWindow = false;
    } else if (i + 1 < count && Take(options, name, words[i + 1])) {
      ++i;
    } else {
      const bool isQuestion = name == "--help";
      (isQuestion ? std::cout : std::cerr) << usage;
      std::exit(isQuestion ? 0 : 2);
    }
  }
  return options;
}
