#pragma once

#include <vector>

#include "localservices/Route.h"

// Every feature's calls. A new feature adds its line here and to AllRoutes() in Services.cpp.

namespace LocalServices {

std::vector<Route> IdentityRoutes();
std::vector<Route> SocialLoginRoutes();
std::vector<Route> PushRoutes();
std::vector<Route> ConfigurationRoutes();
std::vector<Route> ProfileRoutes();
std::vector<Route> AdsRoutes();

}  // namespace LocalServices
