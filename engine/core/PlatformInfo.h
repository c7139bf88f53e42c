#pragma once

#include <cstddef>
#include <filesystem>
#include <string>
#include <vector>

#include "engine/core/AppEvents.h"

// The device that the game runs on, and the build that it is: the one place for all such facts. What the game asks of
// the device is recorded here too; whoever drives the runtime carries it out, and a test reads it.
//
//   auto& platform = System<PlatformInfo>();
//   if (platform.Kind == Platform::Android) ...
//   platform.OpenAddress("https://...");

namespace Engine {

enum class Platform { Android, Ios, Other };

// How the device plays sound.
struct DeviceAudio {
  double Volume = 0;  // from 0 to 1
  bool IsUsingEarphones = false;
  bool HasBackgroundSound = false;  // another app's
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
  bool HasNetwork = true;            // false: in flight mode, every request fails
  std::filesystem::path DataFolder;  // what the game stores lives here

  // What the game has asked for.
  bool NeverSleeps = false;
  bool WantsToQuit = false;
  std::string Clipboard;
  std::vector<std::string> OpenedAddresses;  // in the browser, the mail program or a store's app
  void OpenAddress(std::string address) { OpenedAddresses.push_back(std::move(address)); }
};

// The facts of this computer, for a game that stores its data in the folder.
PlatformInfo ReadPlatform(std::filesystem::path dataFolder);

// Gives the running game its platform, and with it the EngineStore of the data folder, which is written whenever the
// game pauses or quits. A device without an id gets one, which is kept there.
void ProvidePlatform(PlatformInfo facts);

// Bytes that the game has allocated.
std::size_t UsedMemory();

}  // namespace Engine
