/*
 * Gathers the functions that build each feature's routes into one array, so that code which needs
 * all routes can loop over it and need not name the features.
 */
#pragma once

#include <vector>

#include "localservices/Route.h"

// The route tables of all features. A new feature declares its table here and adds it to the list.

namespace LocalServices {

std::vector<Route> IdentityRoutes();
std::vector<Route> SocialLoginRoutes();
std::vector<Route> PushRoutes();
std::vector<Route> StorageRoutes();
std::vector<Route> ConfigurationRoutes();
std::vector<Route> ProfileRoutes();
std::vector<Route> MatchmakingRoutes();
std::vector<Route> AdsRoutes();
std::vector<Route> PowerRoutes();
std::vector<Route> StoreRoutes();
std::vector<Route> RosterRoutes();
std::vector<Route> AvatarRoutes();
std::vector<Route> LeagueRoutes();
std::vector<Route> HaulRoutes();
std::vector<Route> ChestRoutes();
std::vector<Route> LogRoutes();
std::vector<Route> DlcRoutes();
std::vector<Route> PawnShopRoutes();
std::vector<Route> EnergyRoutes();
std::vector<Route> CatalogRoutes();
std::vector<Route> DirectSaleRoutes();
std::vector<Route> PageRoutes();
std::vector<Route> GiftRoutes();
std::vector<Route> AdminRoutes();

// Holds functions, not finished tables: a vector with routes can't be a constexpr object, while
// pointers to functions can, and each table is built only when its function is called. A function
// that is declared above but missing here is not reached through this list. Being inline, the
// array is one object for all files that include it.
inline constexpr std::vector<Route> (*Features[])() = {
    IdentityRoutes,    SocialLoginRoutes, PushRoutes,       StorageRoutes, ConfigurationRoutes, ProfileRoutes,
    MatchmakingRoutes, AdsRoutes,         PowerRoutes,      RosterRoutes,  AvatarRoutes,        LeagueRoutes,
    LogRoutes,         DlcRoutes,         StoreRoutes,      HaulRoutes,    ChestRoutes,         PawnShopRoutes,
    EnergyRoutes,      CatalogRoutes,     DirectSaleRoutes, PageRoutes,    GiftRoutes,          AdminRoutes,
};

}  // namespace LocalServices
