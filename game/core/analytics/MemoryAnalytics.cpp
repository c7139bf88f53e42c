/*
 * Sends an alert with the device's data when the system runs low on memory or when a signal forces
 * it. Both ways end in LogLowMemoryAnalytics(), but only the system's passes the time check first.
 */
#include "game/core/analytics/MemoryAnalytics.h"

#include "engine/core/AppEvents.h"
#include "engine/core/Clock.h"
#include "engine/core/PlatformInfo.h"
#include "engine/core/Runtime.h"
#include "framework/core/analytics/KvAnalytics.h"

namespace Gavelon {

MemoryAnalytics::MemoryAnalytics(SignalDispatcher& signalDispatcher) {
  System<AppEvents>().LowMemory.Listen(*this, [this] { OnLowMemory(); });
  signalDispatcher.AddListener<ForceLowMemoryAnalyticSignal>(*this, [this](const auto&) { LogLowMemoryAnalytics(); });
}

void MemoryAnalytics::OnLowMemory() {
  // The default value of lastReport lies far in the past, so the first alert is sent.
  if ((System<Clock>().UtcNow() - lastReport).TotalMinutes() >= INTERVAL_MIN) LogLowMemoryAnalytics();
}

// The counter is sent before it grows, so the first report says 0.
void MemoryAnalytics::LogLowMemoryAnalytics() {
  const auto& device = System<PlatformInfo>();
  KvAnalytics::Instance().SendEvent("low_memory_alert", {{"recurrent_alerts", recurrentAlerts++},
                                                         {"device_model", device.DeviceModel},
                                                         {"graphics_memory_size", device.GraphicsMemoryMb},
                                                         {"system_memory_size", device.SystemMemoryMb},
                                                         {"current_mono_memory_usage", UsedMemory()}});
  // Forced reports set this too, and so hold back the system's alerts that follow.
  lastReport = System<Clock>().UtcNow();
}

}  // namespace Gavelon
