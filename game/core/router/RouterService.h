#pragma once

#include <boost/describe/enum.hpp>
#include <optional>

#include "engine/core/Owner.h"
#include "engine/core/Task.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/Gavelon.h"

namespace Gavelon {

// Why the game goes back to its router.
enum class RoutingSource {
  Initialization = 0,
  Disconnected = 1,
  FacebookLogin = 2,
  AppleLogin = 3,
  LoginSuccess = 4,
  ResultSend = 5,
  ResultFailed = 6,
  DebugTool = 7,
  RequiredUpdate = 8,
  PawnShopScreen = 9,
  ServerMaintenance = 10,
};
BOOST_DESCRIBE_ENUM(RoutingSource, Initialization, Disconnected, FacebookLogin, AppleLogin, LoginSuccess, ResultSend,
                    ResultFailed, DebugTool, RequiredUpdate, PawnShopScreen, ServerMaintenance)

// The record that the router's scene receives.
struct RoutingRequest {
  RoutingSource Source = RoutingSource::Initialization;
};

// The game services refuse this version of the app, or are down for maintenance.
struct RequiredUpdateSignal {};
struct ServerMaintenanceSignal {};

// Opens the router, which closes the current screen and reloads the state of the game. It also opens the router by
// itself when the game services report a required update or maintenance. While the router's scene is loading,
// OpenRouter refuses further requests. Those two reports are queued instead: without their popup the player would wait
// forever.
class RouterService final : public Owner {
 public:
  static constexpr char SceneName[] = "GameFlowRouter";

  explicit RouterService(SignalDispatcher& dispatcher);

  void OpenRouter(RoutingSource source);

 private:
  void OpenForServerState(RoutingSource state);
  bool IsShown(RoutingSource state) const;
  Task<> Open(RoutingSource source);

  Task<> opening;
  RoutingSource current = RoutingSource::Initialization;
  std::optional<RoutingSource> next;  // a required update or maintenance that was reported during the load
};

}  // namespace Gavelon
