#include <cstdlib>
#include <iostream>
#include <optional>
#include <utility>

#include "app/Browser.h"
#include "app/DataFolder.h"
#include "app/Options.h"
#include "engine/assets/RemoteContent.h"
#include "engine/audio/AudioMixer.h"
#include "engine/core/Clock.h"
#include "engine/core/Console.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "engine/net/BeastWebSockets.h"
#include "engine/net/CurlHttp.h"
#include "engine/screen/Speaker.h"
#include "engine/screen/Texts.h"
#include "engine/ui/WidgetTree.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/logging/BuildConfig.h"
#include "framework/core/logging/LogManagement.h"
#include "framework/core/utils/Utils.h"
#include "game/core/api/Endpoints.h"
#include "game/scenes.h"
#include "localservices/Loopback.h"
#include "vendors/StandIns.h"

using namespace Engine;

namespace {

void PrepareDevice(Runtime& runtime, const DataFolder& folder, const Options& options) {
  ProvidePlatform(ReadPlatform(folder.Path));
  System<Clock>().FollowDevice();
  runtime.Provide<IHttp, CurlHttp>();
  runtime.Provide<IWebSockets, BeastWebSockets>();
  runtime.Provide<ITextMeasurer, Texts>();
  Vendors::ProvideStandIns();
  System<RemoteContent>().MissingBytes = static_cast<std::int64_t>(options.MissingMegabytes * (1 << 20));
}

// The player's console says what has gone wrong, and no more.
Subscription PrintOnlyErrors() {
  System<Console>().quiet = true;
  return KvKit::LogManagement::Instance().Added.Listen([](const KvKit::LogRecord& record) {
    if (record.Level >= KvKit::LogLevel::Error) std::cerr << record.Message << "\n";
  });
}

void Play(Runtime& runtime, const Options& options) {
  Screen screen(options.Screen);
  const Speaker speaker(System<AudioMixer>());
  auto& device = System<PlatformInfo>();
  const auto isOver = [&] {
    return device.WantsToQuit || (options.Seconds > 0 && System<Clock>().RealTime() >= options.Seconds);
  };
  while (!isOver()) {
    screen.PassEvents();
    runtime.Frame(screen.WaitForNextFrame());
    if (device.WantsToCrash) std::abort();
    for (const std::string& address : std::exchange(device.OpenedAddresses, {})) OpenForPlayer(address);
    screen.Draw(DrawScenes);
    if (isOver() && !options.Screenshot.empty()) screen.Save(options.Screenshot);
    screen.Show();
  }
  System<AppEvents>().Quit();
}

}  // namespace

int main(int count, char** arguments) try {
  const Options options = Options::Read(count, arguments);
  const DataFolder folder(options.Server);
  std::optional<LocalServices::Loopback> services;
  if (options.Server.empty()) {
    services.emplace(LocalServices::Settings{.File = folder.Path / "LocalServices.db",
                                             .Admin = options.Debug,
                                             .Print = LocalServices::PrintToStandardOutput});
    std::cout << "The game services listen at " << services->Address() << " (for a second player's --server)"
              << std::endl;
  }

  Runtime runtime;
  Subscription problems;
  if (options.Debug)
    KvKit::BuildConfig::EnableDebugging();
  else
    problems = PrintOnlyErrors();
  PrepareDevice(runtime, folder, options);
  System<KvKit::CommandLine>().Arguments.assign(arguments + 1, arguments + count);
  Gavelon::ConnectTo(services ? services->Address() : options.Server);
  Gavelon::RegisterScenes();
  KvKit::KvApp::LaunchApp();
  Play(runtime, options);
} catch (const std::exception& error) {
  std::cerr << "The game can't go on: " << error.what() << "\n";
  return 1;
}
