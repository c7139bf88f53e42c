#include "app/Options.h"

#include <algorithm>
#include <cstdlib>
#include <iostream>
#include <string_view>

namespace {

constexpr std::string_view Usage =
    "auction-game [options]\n"
    "  --debug                  with the debug panel, the testers' tools and the whole log\n"
    "  --no-window              draws into memory only\n"
    "  --size WIDTHxHEIGHT      of the window, in pixels\n"
    "  --seconds N              quits after N seconds\n"
    "  --screenshot FILE.png    saves the last frame\n"
    "  --server ADDRESS         other game services, such as those of a running game: http://127.0.0.1:8080\n"
    "  --missing-content N      asks the player to download so many megabytes first\n";

bool ParseSize(Engine::ScreenSettings& screen, const char* value) {
  constexpr int maxPixels = 16384;
  return std::sscanf(value, "%dx%d", &screen.Width, &screen.Height) == 2 && std::min(screen.Width, screen.Height) > 0 &&
         std::max(screen.Width, screen.Height) <= maxPixels;
}

// "127.0.0.1:8080/" is as good as "http://127.0.0.1:8080".
std::string CompleteAddress(std::string address) {
  while (address.ends_with('/')) address.pop_back();
  return address.empty() || address.contains("://") ? address : "http://" + address;
}

// Returns false for an unknown option or an invalid size.
bool ParseOption(Options& options, std::string_view name, const char* value) {
  if (name == "--screenshot")
    options.Screenshot = value;
  else if (name == "--server")
    options.Server = CompleteAddress(value);
  else if (name == "--seconds")
    options.Seconds = std::atof(value);
  else if (name == "--missing-content")
    options.MissingMegabytes = std::atof(value);
  else
    return name == "--size" && ParseSize(options.Screen, value);
  return true;
}

}  // namespace

Options Options::Read(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string_view name = arguments[i];
    if (name == "--no-window") {
      options.Screen.HasWindow = false;
    } else if (name == "--debug") {
      options.Debug = true;
    } else if (i + 1 < count && ParseOption(options, name, arguments[i + 1])) {
      ++i;
    } else {
      const bool wantsHelp = name == "--help";
      (wantsHelp ? std::cout : std::cerr) << Usage;
      std::exit(wantsHelp ? 0 : 2);
    }
  }
  return options;
}
