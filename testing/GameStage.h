#pragma once

#include <functional>
#include <map>
#include <source_location>
#include <string>
#include <vector>

#include "engine/net/InProcessHttp.h"
#include "framework/core/signals/GameServices.h"
#include "localservices/Player.h"
#include "localservices/Services.h"
#include "testing/Stage.h"

namespace Testing {

// Where the game on a GameStage begins, the first time and after each Restart and Kill.
enum class StartAt {
  SignedIn,    // skips start-up: the game's services exist, a guest is signed in, and no scene is open
  FirstFrame,  // launches the app as a player does, on a new device
};

// A Stage that runs the whole game against the local services, which respond in this process.
//
//   GameStage stage;
//   stage.LoadConfiguration();  // when the test needs cities, items, offers and the like
//   stage.ChangePlayer([](auto& player) { player.currencies.energy = 7; });
//   stage.Services.Add({.Path = "/me", .Times = 2, .Status = 500});
//   stage.AllowLog("Error on request: retrying");
//   EXPECT_EQ(stage.Await(stage.GetService<CurrencyModel>().Get())->Energy, 7);
//   EXPECT_EQ(stage.Http.Count("GET", "/me"), 3);
//
//   GameStage stage(StartAt::FirstFrame);
//   stage.PlayToLobby();
//   stage.Tap("Claim");
//   stage.Kill();
//   stage.PlayToLobby();
//
// The player has finished the tutorial, unless a test says otherwise: see SkipTutorial.
//
// The public members belong to the world outside the game, and so they last through Restart and Kill. A fault in the
// local services (a 500 that no test has scripted) fails the test.
class GameStage : public Stage {
 public:
  explicit GameStage(StartAt where = StartAt::SignedIn);
  ~GameStage() override;

  // Any service of the running game: GetService<GameApiClient>(), GetService<SignalDispatcher>().
  template <class Service>
  Service& GetService() const {
    return KvKit::GameServices::GetService<Service>();
  }

  // Downloads the configuration and fills the repositories, as the loading sequence does.
  void LoadConfiguration();
  // Lets time pass until the lobby is open. Accepts the privacy policy and plays as a guest when the game asks.
  void PlayToLobby(std::source_location where = std::source_location::current());

  // Stores that the tutorial and all that would cover the lobby once (introductions, the rating prompt) have been
  // shown, as SignedIn and PlayToLobby do. A test that taps "PlayAsGuest" itself calls it right after that, or the
  // lobby opens with the tutorial.
  static void SkipTutorial();

  // Changes and reads the signed-in player on the server. The game learns of a change with its next request.
  void ChangePlayer(const std::function<void(LocalServices::Player&)>& change);
  void Credit(std::string_view currency, int amount);  // trophies bring their ranks and rewards
  LocalServices::Player StoredPlayer();

  Engine::TimeSpan ServerAhead;  // how far the server's clock is ahead of the device's
  double MatchClock = 0;  // the seconds that pace the matches; every frame adds its length, and a test may add more
  LocalServices::Services Services;  // their Random has a fixed seed
  Engine::InProcessHttp Http;        // the network: its latency, and the requests that reached the services
  std::vector<std::string> Events;   // the analytics events, as "name key=value key=value"

  // What the framework's stand-ins report with StartAt::SignedIn. A test may change them at any time.
  std::map<std::string, std::string, std::less<>> RemoteValues;
  bool IsLoggedIntoFacebook = false;

 private:
  void Launch() final;
  void SignInGuest();

  StartAt start;
};

}  // namespace Testing
