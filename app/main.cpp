#include <chrono>
#include <cstdlib>
#include <iostream>
#include <string_view>

#include "app/Welcome.h"
#include "engine/audio/AudioMixer.h"
#include "engine/core/Clock.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "engine/screen/Screen.h"
#include "engine/screen/Speaker.h"
#include "engine/ui/WidgetTree.h"

using namespace Engine;

namespace {

struct Options {
  ScreenSettings Screen{.Title = "Gavelon"};
  std::filesystem::path Screenshot;  // written when the game ends
  double Seconds = 0;                // after which it ends; 0: when the player wants
};

constexpr std::string_view usage =
    "auction-game [--screenshot FILE.png] [--seconds N] [--size WIDTHxHEIGHT] [--no-window]\n";

Options Read(int count, char** words) {
  Options options;
  for (int i = 1; i < count; ++i) {
    const std::string_view word = words[i];
    const bool hasValue = i + 1 < count;
    if (word == "--no-window") {
      options.Screen.HasWindow = false;
    } else if (word == "--screenshot" && hasValue) {
      options.Screenshot = words[++i];
    } else if (word == "--seconds" && hasValue) {
      options.Seconds = std::atof(words[++i]);
    } else if (word != "--size" || !hasValue ||
               std::sscanf(words[++i], "%dx%d", &options.Screen.Width, &options.Screen.Height) != 2) {
      std::cerr << usage;
      std::exit(word == "--help" ? 0 : 2);
    }
  }
  return options;
}

std::filesystem::path DataFolder() {
  const char* data = std::getenv("XDG_DATA_HOME");
  const char* home = std::getenv("HOME");
  return (data ? std::filesystem::path(data) : std::filesystem::path(home ? home : ".") / ".local/share") / "gavelon";
}

DateTime Now() {
  const auto sinceEpoch = std::chrono::system_clock::now().time_since_epoch();
  return DateTime::FromUnixMilliseconds(std::chrono::duration_cast<std::chrono::milliseconds>(sinceEpoch).count());
}

}  // namespace

int main(int count, char** words) {
  const Options options = Read(count, words);
  Runtime runtime;
  ProvidePlatform(ReadPlatform(DataFolder()));
  System<Clock>().SetUtcNow(Now());

  Screen screen(options.Screen);
  const Speaker speaker(System<AudioMixer>());
  OpenWelcome();

  const auto isOver = [&] {
    return System<PlatformInfo>().WantsToQuit || (options.Seconds > 0 && System<Clock>().RealTime() >= options.Seconds);
  };
  while (!isOver()) {
    screen.PassEvents();
    runtime.Frame(screen.WaitForNextFrame());
    screen.Draw(DrawScenes);
    if (isOver() && !options.Screenshot.empty()) screen.Save(options.Screenshot);
    screen.Show();
  }
  System<AppEvents>().Quitting();
}
