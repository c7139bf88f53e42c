#pragma once

#include <optional>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/router/IRouterService.h"

namespace Gavelon {

// On the signal board while the router's scene opens: why it does.
struct RoutingRequest {
  RoutingSource Source = RoutingSource::Initialization;
};

// Opens the router's scene, also by itself when the game services want a newer version or are under maintenance. While
// the scene opens, further requests are refused, but those two are kept: the player would wait for ever without them.
class RouterService final : public IRouterService, public Owner {
 public:
  static constexpr char SceneName[] = "GameFlowRouter";

  explicit RouterService(SignalDispatcher& dispatcher);

  void OpenRouter(RoutingSource source) override;

 private:
  void OpenForServerState(RoutingSource state);
  bool IsShown(RoutingSource state) const;
  Task<> Open(RoutingSource source);

  Task<> opening;
  RoutingSource current = RoutingSource::Initialization;
  std::optional<RoutingSource> next;  // a state of the server that was reported meanwhile
};

}  // namespace Gavelon
