#include "framework/core/app/KvRealWorldClocks.h"

#include <cmath>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Runtime.h"
#include "framework/core/persistence/KvObjectSerializer.h"

namespace KvKit {

namespace {

// The stored form of a clock, with its readings at the time of saving. Only the first three members are read back.
struct StoredClock {
  std::string Id;
  DateTime StartTime;
  DateTime EndTime;
  TimeSpan RemainingTime;
  TimeSpan ElapsedTime;
  double Progress = 0;
  double RemainingCycleTimeInSeconds = 0;
  double ElapsedCycleTimeInSeconds = 0;
  TimeSpan CycleTime;
};
BOOST_DESCRIBE_STRUCT(StoredClock, (),
                      (Id, StartTime, EndTime, RemainingTime, ElapsedTime, Progress, RemainingCycleTimeInSeconds,
                       ElapsedCycleTimeInSeconds, CycleTime))

using StoredClocks = std::map<std::string, StoredClock>;

constexpr const char* Source = "KvRealWorldClocks";

}  // namespace

TimeSpan KvClockInfo::RemainingTime() const { return EndTime - System<Clock>().UtcNow(); }
TimeSpan KvClockInfo::ElapsedTime() const { return System<Clock>().UtcNow() - StartTime; }
double KvClockInfo::Progress() const { return ElapsedTime().TotalSeconds() / CycleTime().TotalSeconds(); }

double KvClockInfo::ElapsedCycleTimeInSeconds() const {
  const double elapsed = ElapsedTime().TotalSeconds();
  const double cycle = CycleTime().TotalSeconds();
  return elapsed < cycle ? elapsed : std::fmod(elapsed, cycle);
}

double KvClockInfo::RemainingCycleTimeInSeconds() const {
  const double remaining = RemainingTime().TotalSeconds();
  return remaining > 0 ? remaining : CycleTime().TotalSeconds() - ElapsedCycleTimeInSeconds();
}

void KvRealWorldClocks::Initialize() {
  if (std::exchange(isShutDown, false)) Load();
}

void KvRealWorldClocks::Shutdown() {
  ForcePersist();
  isShutDown = true;
}

void KvRealWorldClocks::ForcePersist() {
  if (!isShutDown) Save();
}

void KvRealWorldClocks::Load() {
  clocks.clear();
  for (auto& [id, stored] : KvObjectSerializer::LoadOrDefault<StoredClocks>(PERSISTENT_KEY_NAME))
    clocks[id] = {stored.Id, stored.StartTime, stored.EndTime};
}

KvClockInfo KvRealWorldClocks::SetClock(const std::string& id, DateTime startTime, DateTime endTime) {
  const KvClockInfo clock = clocks[id] = {id, startTime, endTime};
  Save();
  return clock;
}

KvClockInfo KvRealWorldClocks::SetClock(const std::string& id, double offsetInSeconds) {
  const DateTime now = System<Clock>().UtcNow();
  return SetClock(id, now, now + TimeSpan::FromSeconds(offsetInSeconds));
}

std::optional<KvClockInfo> KvRealWorldClocks::GetClock(const std::string& id) const {
  if (const auto known = clocks.find(id); known != clocks.end()) return known->second;
  KvDebug::Log(Format("Cant get unknown clock: {0}", id), Source);
  return {};
}

void KvRealWorldClocks::RemoveClock(const std::string& id) {
  if (clocks.erase(id) == 0) return KvDebug::Log(Format("Cant remove unknown clock: {0}", id), Source);
  Save();
}

void KvRealWorldClocks::Save() const {
  StoredClocks stored;
  for (auto& [id, clock] : clocks)
    stored[id] = {clock.Id,
                  clock.StartTime,
                  clock.EndTime,
                  clock.RemainingTime(),
                  clock.ElapsedTime(),
                  clock.Progress(),
                  clock.RemainingCycleTimeInSeconds(),
                  clock.ElapsedCycleTimeInSeconds(),
                  clock.CycleTime()};
  KvObjectSerializer::SerializeAndSave(PERSISTENT_KEY_NAME, stored);
}

}  // namespace KvKit
