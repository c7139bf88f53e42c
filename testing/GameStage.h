#pragma once

#include <map>
#include <string>
#include <utility>
#include <vector>

#include "engine/net/InProcessHttp.h"
#include "framework/core/signals/GameServices.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/analytics/VirtualOffersAndTransactionsAnalytics.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/config/ConfigDownloader.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/InventoryModel.h"
#include "game/core/profile/PlayerProfile.h"
#include "localservices/Services.h"
#include "testing/Stage.h"

namespace Testing {

// A stage with all services of the game, and a guest who is signed in at the local game services. They answer in this
// process, and everything that the game asks them is kept.
//
//   GameStage stage;
//   stage.LoadConfiguration();                              // for what needs cities, items, offers and the like
//   stage.Services.Add({.Path = "/me", .Times = 2, .Status = 500});
//   const ProfileInfo profile = stage.Await(stage.Api.GetProfileInfo());  // lets time pass; throws as the task does
//   EXPECT_EQ(stage.Http.Count("GET", "/profile"), 1);
class GameStage : public Stage {
 public:
  GameStage();

  // Downloads the configuration and fills the repositories, as the game does each time it passes through its router.
  void LoadConfiguration();

  // What the game has reported, as "name key=value key=value".
  std::vector<std::string> Events;
  // What the player and the makers have settled: change it at any time.
  std::map<std::string, std::string, std::less<>> RemoteValues;
  bool IsLoggedIntoFacebook = false;

  LocalServices::Services Services;
  Engine::InProcessHttp& Http;
  KvKit::SignalDispatcher& Signals;
  Gavelon::GameApiClient& Api;
  Gavelon::CurrencyModel& Balances;
  Gavelon::PlayerProfile& Profile;
  Gavelon::IInventoryModel& Inventory;
  Gavelon::ConfigDownloader& Config;
};

}  // namespace Testing
