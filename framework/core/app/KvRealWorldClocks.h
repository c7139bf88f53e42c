#pragma once

#include <map>

#include "framework/core/app/IKvAppComponent.h"
#include "framework/core/app/IKvRealWorldClocks.h"

namespace KvKit {

// Every change is stored at once.
class KvRealWorldClocks final : public IKvRealWorldClocks, public IKvAppComponent {
 public:
  static constexpr const char* PERSISTENT_KEY_NAME = "_KvRealWorldClocks";

  KvRealWorldClocks();

  KvClockInfo SetClock(const std::string& id, DateTime startTime, DateTime endTime) override;
  KvClockInfo SetClock(const std::string& id, double offsetInSeconds) override;
  std::optional<KvClockInfo> GetClock(const std::string& id) const override;
  void RemoveClock(const std::string& id) override;

  void Shutdown() override { Save(); }
  void ForcePersist() override { Save(); }

 private:
  void Save() const;

  std::map<std::string, KvClockInfo> clocks;
};

}  // namespace KvKit
