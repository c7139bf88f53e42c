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

// On the signal board while the router's scene opens: why it does.
struct RoutingRequest {
  RoutingSource Source = RoutingSource::Initialization;
};

// Leads the player back into the game: whatever is on the screen goes, and the game's state is loaded anew. The router
// also opens by itself when the game services want a newer version or are under maintenance. While it opens, further
// requests are refused, but those two are kept: the player would wait for ever without them.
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
  std::optional<RoutingSource> next;  // a state of the server that was reported meanwhile
};

}  // namespace Gavelon
