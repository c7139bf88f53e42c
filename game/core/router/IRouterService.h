#pragma once

#include <boost/describe/enum.hpp>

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

// Leads the player back into the game: whatever is on the screen goes, and the game's state is loaded anew.
class IRouterService {
 public:
  virtual ~IRouterService() = default;
  virtual void OpenRouter(RoutingSource source) = 0;
};

}  // namespace Gavelon
