#include "game/core/router/RouterService.h"

#include <utility>

#include "engine/core/Runtime.h"
#include "engine/core/Scenes.h"
#include "framework/core/logging/KvDebug.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/core/api/RequestSignals.h"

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

// The way to the store stays on the screen, however many answers ask for it; a maintenance is announced anew.
bool RouterService::IsShown(RoutingSource state) const {
  if (state != current) return false;
  return opening.IsRunning() || (state == RoutingSource::RequiredUpdate && System<Scenes>().IsLoaded(SceneName));
}

Task<> RouterService::Open(RoutingSource source) {
  for (next = source; next;) {
    current = *std::exchange(next, {});
    GameServices::GetService<SignalBoard>().Publish(RoutingRequest{current});
    co_await System<Scenes>().Load(SceneName);
    // A screen that led on in the same frame has taken its place.
    if (!next && !System<Scenes>().IsLoaded(SceneName)) next = current;
  }
}

}  // namespace Gavelon
