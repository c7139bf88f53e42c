#pragma once

#include <cstddef>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/core/AppEvents.h"

// Describes the device and the build. It also records the game's requests to the device, such as opening a URL: the
// window loop carries them out, and a test can inspect them.
//
//   auto& platform = System<PlatformInfo>();
//   if (platform.Kind == Platform::Android) ...
//   platform.OpenAddress("https://...");

namespace Engine {

enum class Platform { Android, Ios, Other };

// The state of the device's audio output.
struct DeviceAudio {
  double Volume = 0;  // from 0 to 1
  bool IsUsingEarphones = false;
  bool HasBackgroundSound = false;  // another app is playing sound
};

struct PlatformInfo {
  static constexpr bool IsSystem = true;

  // The build.
  Platform Kind = Platform::Android;
  bool IsEditor = false;
  bool IsDebugBuild = false;
  std::string BundleId = "com.lotreign.gavelon";
  std::string AppVersion = "1.0.0";

  // The device.
  std::string DeviceId;  // the same in every run
  std::string DeviceModel = "Desktop";
  std::string OperatingSystem = "Linux";
  std::string Language = "en";  // the code of the device's own language: "ja", "zh-Hans"
  int SystemMemoryMb = 4096;
  int GraphicsMemoryMb = 1024;
  DeviceAudio Audio{.Volume = 1};
  bool HasNetwork = true;            // false in flight mode, where every request fails
  std::filesystem::path DataFolder;  // holds the game's files

  // The game's requests to the device.
  bool NeverSleeps = false;
  bool WantsToQuit = false;
  bool WantsToCrash = false;  // on purpose, to try out crash reporting
  std::string Clipboard;
  std::vector<std::string> OpenedAddresses;  // in the browser, the mail program or a store's app
  void OpenAddress(std::string address) { OpenedAddresses.push_back(std::move(address)); }
};

// Describes this computer, for a game that stores its data in the given folder.
PlatformInfo ReadPlatform(std::filesystem::path dataFolder);

// Provides the PlatformInfo of the running game, and an EngineStore in its data folder that is saved whenever the game
// pauses or quits. If the device has no id, one is generated and kept in that store.
void ProvidePlatform(PlatformInfo info);

// Bytes that the game has allocated.
std::size_t UsedMemory();

}  // namespace Engine
