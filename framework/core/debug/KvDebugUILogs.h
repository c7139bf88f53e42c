#pragma once

#include "engine/core/Component.h"
#include "engine/core/Runtime.h"
#include "framework/KvKit.h"

namespace KvKit {

struct DebugUIEventArgs {
  bool IsEnabled;
};

// Announces when the debug panel's log view appears and disappears.
//
//   KvDebugUILogs::DebugUILogsStatusEvent().Listen(*this, [this](KvDebugUILogs&, DebugUIEventArgs view) { ... });
class KvDebugUILogs final : public Component {
 public:
  using StatusEvent = Event<KvDebugUILogs&, DebugUIEventArgs>;
  static StatusEvent& DebugUILogsStatusEvent() { return System<Shared>().status; }

  void Enabled() override { DebugUILogsStatusEvent()(*this, {.IsEnabled = true}); }
  void Disabled() override { DebugUILogsStatusEvent()(*this, {.IsEnabled = false}); }

 private:
  struct Shared {
    static constexpr bool IsSystem = true;
    StatusEvent status;
  };
};

}  // namespace KvKit
