#include "game/core/router/RouterService.h"

#include <utility>

#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "framework/core/logging/KvDebug.h"
#include "game/core/scenes/WithRecord.h"

namespace Gavelon {

RouterService::RouterService(SignalDispatcher& dispatcher) {
  dispatcher.AddListener<RequiredUpdateSignal>(*this, [this] { OpenForServerState(RoutingSource::RequiredUpdate); });
  dispatcher.AddListener<ServerMaintenanceSignal>(*this,
                                                  [this] { OpenForServerState(RoutingSource::ServerMaintenance); });
}

void RouterService::OpenRouter(RoutingSource source) {
  if (opening.IsRunning())
    KvDebug::LogError("Multiple requests to open router", "RouterService", SourceTypes::Game);
  else
    opening = Open(source);
}

void RouterService::OpenForServerState(RoutingSource state) {
  if (IsShown(state)) return;
  if (opening.IsRunning())
    next = state;
  else
    OpenRouter(state);
}

// The update popup opens once, however many responses require it. Each report of maintenance reopens the router.
bool RouterService::IsShown(RoutingSource state) const {
  if (state != current) return false;
  return opening.IsRunning() || (state == RoutingSource::RequiredUpdate && System<Scenes>().IsLoaded(SceneName));
}

Task<> RouterService::Open(RoutingSource source) {
  for (next = source; next;) {
    current = *std::exchange(next, {});
    const Ref<Object> router = co_await System<Scenes>().Load(SceneName, WithRecord(RoutingRequest{current}));
    if (!router && !next) next = current;  // another load of the same frame has replaced it: try again
  }
}

}  // namespace Gavelon
