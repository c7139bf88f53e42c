/*
 * Reads the description of a Linux device from the system and provides it to the running game,
 * together with a store on disk. ReadPlatform only collects values; ProvidePlatform registers
 * them, opens the store in the data folder and settles the device id, so the folder must be set by
 * then.
 */
#include "engine/core/PlatformInfo.h"

#include <cstdlib>
#include <malloc.h>
#include <sys/utsname.h>
#include <unistd.h>

#include "engine/core/Console.h"
#include "engine/core/Owner.h"
#include "engine/core/Runtime.h"
#include "engine/data/EngineStore.h"
#include "engine/data/Random.h"

namespace Engine {

namespace {

class DeviceStore final : public EngineStore, public Owner {
 public:
  explicit DeviceStore(const std::filesystem::path& file) : EngineStore(file) {
    // A problem with the file is logged, and the game starts regardless.
    if (!Problem().empty()) LogError(Problem());
    auto& app = System<AppEvents>();
    app.Paused.Listen(*this, [this] { Save(); });
    app.Quitting.Listen(*this, [this] { Save(); });
  }

  void Save() {
    if (const auto written = Flush(); !written) LogError(written.error().Text);
  }
};

// "ja_JP.UTF-8" is ja; Chinese has two scripts.
std::string LanguageOf(std::string_view locale) {
  // "pt_BR.UTF-8" gives pt and "zh_TW.UTF-8" gives zh-Hant. A locale such as "C" or "POSIX" has no
  // two-letter code and falls back to en.
  const std::string_view language = locale.substr(0, locale.find_first_of("_.@"));
  if (language.size() != 2) return "en";
  if (language != "zh") return std::string(language);
  return locale.starts_with("zh_TW") || locale.starts_with("zh_HK") ? "zh-Hant" : "zh-Hans";
}

}  // namespace

PlatformInfo ReadPlatform(std::filesystem::path dataFolder) {
  PlatformInfo info;
  info.DataFolder = std::move(dataFolder);
  if (utsname system{}; uname(&system) == 0) {
    info.OperatingSystem = std::string(system.sysname) + " " + system.release;
    info.DeviceModel = system.machine;
  }
  if (const char* locale = std::getenv("LANG")) info.Language = LanguageOf(locale);
  // Both factors are divided by 1024 before they are multiplied, which gives megabytes: 2097152
  // pages of 4096 bytes become 2048 * 4 = 8192.
  info.SystemMemoryMb = static_cast<int>((sysconf(_SC_PHYS_PAGES) >> 10) * (sysconf(_SC_PAGESIZE) >> 10));
  return info;
}

void ProvidePlatform(PlatformInfo info) {
  Runtime& runtime = Runtime::Current();
  auto& platform = runtime.Provide<PlatformInfo>(std::move(info));
  auto& store = runtime.Provide<EngineStore, DeviceStore>(platform.DataFolder / "EngineStore.json");
  // An id that the caller supplies wins over the stored one and isn't written to the store.
  if (platform.DeviceId.empty()) platform.DeviceId = store.Text("DeviceId");
  if (platform.DeviceId.empty()) {
    platform.DeviceId = Random().Guid();
    store.SetText("DeviceId", platform.DeviceId);
    // Saved at once, so the id survives even if the game ends without pausing or quitting.
    store.Save();
  }
}

std::size_t UsedMemory() { return mallinfo2().uordblks; }

}  // namespace Engine
