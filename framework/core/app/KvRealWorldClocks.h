#pragma once

#include <map>

#include "framework/core/app/IKvAppComponent.h"
#include "framework/core/app/IKvRealWorldClocks.h"

namespace KvKit {

// Every change is stored at once.
class KvRealWorldClocks final : public IKvRealWorldClocks, public IKvAppComponent {
 public:
  static constexpr const char* PERSISTENT_KEY_NAME = "_KvRealWorldClocks";

  KvRealWorldClocks() { Load(); }

  KvClockInfo SetClock(const std::string& id, DateTime startTime, DateTime endTime) override;
  KvClockInfo SetClock(const std::string& id, double offsetInSeconds) override;
  std::optional<KvClockInfo> GetClock(const std::string& id) const override;
  void RemoveClock(const std::string& id) override;

  void Initialize() override;
  void Shutdown() override;
  void ForcePersist() override;

 private:
  void Load();
  void Save() const;

  std::map<std::string, KvClockInfo> clocks;
  bool isShutDown = false;  // the stored clocks may be those of a restored save then
};

}  // namespace KvKit
