#pragma once

#include <vector>

#include "localservices/Route.h"

// Every feature's calls. A new feature adds its table and its name here, and nothing elsewhere.

namespace LocalServices {

std::vector<Route> IdentityRoutes();
std::vector<Route> SocialLoginRoutes();
std::vector<Route> PushRoutes();
std::vector<Route> ConfigurationRoutes();
std::vector<Route> ProfileRoutes();
std::vector<Route> AdsRoutes();

inline constexpr std::vector<Route> (*Features[])() = {
    IdentityRoutes, SocialLoginRoutes, PushRoutes, ConfigurationRoutes, ProfileRoutes, AdsRoutes,
};

}  // namespace LocalServices
