#include "game/startup/LoadingSequence.h"

#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <map>
#include <optional>

#include "engine/core/Scenes.h"
#include "engine/data/Files.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "framework/services/identity/IAuthProvider.h"
#include "game/ads/IAdsService.h"
#include "game/characters/avatars/AvatarController.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/config.h"
#include "game/core/api/GameApiClient.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/core/items/ItemPriceCalculator.h"
#include "game/core/profile/PlayerProfile.h"
#include "game/core/router/RouterService.h"
#include "game/loading.h"
#include "game/onboarding/OfflineDaos.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/pawnshop/catalog/CatalogModel.h"
#include "game/progression/milestones/MilestoneProgressionModel.h"
#include "testing/GameStage.h"
#include "vendors/analytics/AnalyticsSink.h"
#include "vendors/billing/ScriptedBilling.h"

namespace Gavelon {
namespace {

class LoadingTest : public testing::Test {
 protected:
  void Start(bool asGuest = false) {
    loading.emplace();
    loading->Changed.Listen(*loading, [this] {
      if (messages.empty() || messages.back() != loading->Message()) messages.push_back(loading->Message());
    });
    loading->ConnectionFailed.Listen(*loading, [this](const std::string& code) {
      const double halfSeconds = std::floor(2 * (System<Clock>().RealTime() - start));
      failures.push_back(code + Format("{0:0.0}", halfSeconds / 2));
    });
    loading->LoginNeeded.Listen(*loading, [this] { failures.push_back("nobody is logged in"); });
    start = System<Clock>().RealTime();
    run = asGuest ? loading->RunAsGuest(RoutingSource::Initialization) : loading->Run(RoutingSource::Initialization);
  }

  void PassUntilLobby() {
    stage.PassUntil([&] { return System<Scenes>().IsLoaded("LobbyUI"); }, 60);
  }

  using Texts = std::vector<std::string>;
  Testing::GameStage stage;
  std::optional<LoadingSequence> loading;
  Task<> run;
  Texts messages;
  Texts failures;  // the code, and when it was shown
  double start = 0;
};

TEST_F(LoadingTest, BringsANewPlayerIntoTheLobby) {
  KvApp::Auth().LogoutGameUser();
  EXPECT_TRUE(PlayerProfile::IsFirstTimeInGame());
  stage.RemoteValues["EnableLoadStepAnalytics"] = "True";
  Start(/*asGuest=*/true);
  PassUntilLobby();

  EXPECT_FALSE(PlayerProfile::IsFirstTimeInGame());
  const std::string name = "Player" + KvApp::Auth().GetGameUserId().substr(0, 4);
  const ProfileInfo profile = stage.Await(stage.GetService<GameApiClient>().GetProfileInfo());
  EXPECT_EQ(profile.alias, name);
  EXPECT_EQ(profile.picture, "default");

  ASSERT_GT(messages.size(), 20u);
  EXPECT_EQ(messages[0], "");
  EXPECT_EQ(messages[1], "LoadingMessage1");
  EXPECT_EQ(messages[2], "LoadingMessage2");
  EXPECT_EQ(messages[3], "LoadingMessage3");
  EXPECT_EQ(messages[4], "LoadingMessage_Config_1");
  EXPECT_EQ(messages.at(messages.size() - 2), Format("LoadingMessage_Config_{0}", ConfigSections().back().step));
  EXPECT_EQ(messages.back(), "LoadingMessage4");
  EXPECT_EQ(failures, Texts{});
  const auto isStep = [](const std::string& event) { return event.starts_with("gamecfg_init_"); };
  EXPECT_EQ(std::ranges::count_if(stage.Events, isStep), static_cast<long>(messages.size()) - 5);
  EXPECT_TRUE(std::ranges::find_if(stage.Events, isStep)->ends_with(" stepName=DownloadCurrentConfig"));
}

// A new step needs a row here: something that is observably false when the step does nothing.
TEST_F(LoadingTest, EveryStepHasItsEffect) {
  KvApp::Auth().LogoutGameUser();
  KvPlayerPrefs::Set("ShouldRetryClaimAdReward", true);
  KvPlayerPrefs::Set("USED_SOCIAL_LOGIN_SCREEN", true);
  KvPlayerPrefs::Set("HAS_SHOWN_TUTORIAL", false);
  KvPlayerPrefs::Set("MuchData", std::string(2'500'000, '-'));
  SwitchToOfflineDaos();
  Vendors::ScriptedBilling::Current().PayUnasked("gems1");
  stage.Services.Add({.Path = "/anonymous", .Delay = 10});
  stage.Services.Add({.Path = "/configs", .Delay = 2});
  stage.Services.Add({.Path = "/cratewyn/v1/catalog*", .Delay = 1});
  std::map<std::string, Vendors::AnalyticsRecord> reports;
  const Subscription recording = System<Vendors::AnalyticsSinks>().Backend.Recorded.Listen(
      [&](const Vendors::AnalyticsRecord& record) { reports[record.Name] = record; });
  Start(/*asGuest=*/true);
  stage.PassUntil([&] { return stage.Http.Count("POST", "/profile"); }, 60);
  stage.ChangePlayer([](auto& player) { player.currencies.rank = 4; });
  PassUntilLobby();
  const bool hadAvatarInLobby = stage.GetService<AvatarController>().Exists("myself", AvatarImageSize::ZOOM);
  const bool hadCatalogInLobby = !stage.GetService<CatalogModel>().GetCategories().empty();
  stage.PassUntil([&] { return run.IsFinished(); }, 60);

  const auto reported = [&](const char* name) { return reports.at(name).Values.at(0).second; };
  const auto indexOfRequest = [&](std::string_view path) {
    const auto& requests = stage.Http.Requests;
    return std::ranges::find_if(requests, [&](auto& request) { return request.Url.ends_with(path); }) -
           requests.begin();
  };
  const double timeToLoad = std::get<double>(reported("time_to_load_config"));
  const std::pair<const char*, bool> effects[] = {
      {"the balances and prices of the tutorial are no longer in force",
       stage.GetService<ItemPriceCalculator>().CalculateItemPrice("item101", ItemQualityState::WORN) > 0},
      {"the account is created before the timing starts", timeToLoad < 10},
      {"the profile is read before the configuration", indexOfRequest("/me") < indexOfRequest("/configs")},
      {"the device knows whose data it holds",
       KvPlayerPrefs::Get("LAST_GAME_USER_ID", "") == KvApp::Auth().GetGameUserId()},
      {"the profile's character is selected", stage.GetService<CharacterModel>().GetSelectedCharacter() == "char1"},
      {"the pending reward is claimed", stage.Http.Count("POST", "/ads/rewarded") == 1},
      {"every section is read",
       std::ranges::all_of(ConfigSections(), [](auto& section) { return section.isFilled(); })},
      {"an account of that rank needs no tutorial", stage.GetService<OnboardingDAO>().HasFinishedOnboarding()},
      {"the pawn shop's stock is known", stage.Http.Count("GET", "/pawn") == 1},
      {"the catalog is built", !stage.GetService<CatalogModel>().GetCategories().empty()},
      {"a payment that had no player is delivered", stage.Http.Count("POST", "/purchases") == 1},
      {"what was stored is in the database's file, not only in its long log",
       ReadFile(stage.DataFolder() / "KvDatabase.db").value_or("").contains("LAST_GAME_USER_ID")},
      {"the player's city is reported", std::get<std::string>(reported("max_arena_unlocked")) == "City01"},
      {"the features of the player's rank are unlocked, and the balances include that reward",
       stage.GetService<MilestoneProgressionModel>().IsUnlocked("pawnshop") &&
           stage.Await(stage.GetService<CurrencyModel>().Get())->SoftCurrency ==
               stage.StoredPlayer().currencies.softCurrency},
      {"the time to load is reported", timeToLoad >= 2},
      {"the avatar has its pictures when the lobby opens", hadAvatarInLobby},
      {"the lobby opens after a slow response of a service that isn't needed to play", hadCatalogInLobby},
      {"ads of both kinds are ready",
       stage.GetService<IAdsService>().CanShowVideoAd() && stage.GetService<IAdsService>().CanShowInterstitialAd()},
      {"the user id is reported", std::get<std::string>(reported("game_user_id")) == KvApp::Auth().GetGameUserId()},
      {"the lobby opens with its music",
       System<Scenes>().IsLoaded("LobbyUI") && KvApp::Audio().IsSoundPlaying("mus_gavelon_menu_loop")},
  };
  EXPECT_EQ(std::size(effects), LoadingSteps().size() + ConfigStepTasks().size());
  for (const auto& [effect, isThere] : effects) EXPECT_TRUE(isThere) << effect;
}

TEST_F(LoadingTest, TriesUntilTheServerIsBack) {
  KvApp::Auth().LogoutGameUser();
  stage.Services.Add({.Path = "/anonymous", .Times = 3, .Status = 500});
  stage.Services.Add({.Path = "/profile", .Times = 2, .Status = 503});
  stage.Services.Add({.Path = "/me", .Times = 2, .Drop = true});
  for (int i = 0; i < 3; ++i) stage.ExpectLog("Login As Guest Failed! :");
  for (int i = 0; i < 4; ++i) stage.ExpectLog("Request Failure!");
  Start(/*asGuest=*/true);
  PassUntilLobby();
  EXPECT_EQ(failures, (Texts{"Cod.0003 - 0.0", "Cod.0003 - 0.5", "Cod.0003 - 1.5", "Cod.0004 - 3.5", "Cod.0004 - 4.5",
                             "Cod.0002 - 6.5", "Cod.0002 - 7.0"}));
}

TEST_F(LoadingTest, NobodyRepeatsTheTutorialBecauseTheDeviceHasLostItsPreferences) {
  stage.ChangePlayer([](auto& player) { player.currencies.rank = 20; });
  for (const char* progress : {"HAS_SHOWN_TUTORIAL", PlayerPrefsConstants::CURRENT_TUTORIAL_STEP})
    if (KvPlayerPrefs::HasKey(progress)) KvPlayerPrefs::DeleteValue(progress);
  Start();
  PassUntilLobby();
  EXPECT_TRUE(stage.GetService<OnboardingDAO>().HasFinishedOnboarding());
}

TEST_F(LoadingTest, GivesAPlayerWhomTheServerHasForgottenANewProfile) {
  stage.Services.Add({.Path = "/me", .Times = 1, .Status = 404});
  stage.ExpectLog("Request Failure!");
  Start();
  PassUntilLobby();
  EXPECT_EQ(stage.Http.Count("POST", "/profile"), 1);
  EXPECT_EQ(failures.front(), "Cod.0002 - 0.0");
}

TEST_F(LoadingTest, TakesNoOtherPageForAProfile) {
  stage.Services.Add({.Path = "/me", .Status = 404, .Body = "<html>Not found</html>"});
  stage.Services.Add({.Path = "/me", .Status = 200, .Body = "<html>Welcome to our network</html>"});
  stage.Services.Add({.Path = "/me", .Status = 200, .Body = R"({"currencies": {}})"});
  stage.ExpectLog("StatusCode: 404");
  stage.ExpectLog("The response is not JSON");
  stage.ExpectLog("The response holds no profile");
  Start();
  PassUntilLobby();
  EXPECT_EQ(failures, (Texts{"Cod.0002 - 0.0", "Cod.0002 - 0.5", "Cod.0002 - 1.5"}));
  EXPECT_EQ(stage.Await(stage.GetService<GameApiClient>().GetProfileInfo()).alias, "Guest")
      << "a new profile has replaced the player's own";
}

TEST_F(LoadingTest, AsksAPlayerWhomTheIdentityServiceHasForgottenForALogin) {
  auto& clock = System<Clock>();
  clock.SetUtcNow(clock.UtcNow() + TimeSpan::FromHours(2));  // a new token is needed
  stage.Services.Add({.Path = "/renew", .Times = 1, .Status = 410, .Body = R"({"type": "errors/41000"})"});
  stage.ExpectLog("KvLogs:[KvAuth User Token] Get User token failed");
  stage.ExpectLog("KvLogs:Error getting the game user token");
  stage.ExpectLog("Request Failure!");
  Start();
  stage.Await(run);
  EXPECT_EQ(failures, Texts{"nobody is logged in"});
  stage.Pass(60);
  EXPECT_EQ(KvApp::Auth().GetGameUserId(), "");
}

TEST_F(LoadingTest, StartsOverWhenTheUserIsLostOrReplacedDuringAnyRequest) {
  const struct {
    std::string path;
    int earlierRequests;
    bool isReplaced;
    std::string error;
  } cases[] = {
      {"/profile", 0, false, "StatusCode: 401"},
      {"/configs", 0, false, "StatusCode: 401"},
      {"/configs", 0, true, "StatusCode: 401"},
      {"/me", 1, false, "The game user has changed"},  // the balances, after the configuration
  };
  for (const auto& [path, earlierRequests, isReplaced, error] : cases) {
    SCOPED_TRACE(path + (isReplaced ? ", replaced" : ", lost"));
    KvApp::Auth().LogoutGameUser();
    stage.Http.Requests.clear();
    if (earlierRequests) stage.Services.Add({.Path = path, .Times = earlierRequests});
    stage.Services.Add({.Path = path, .Status = 401, .Delay = 1});
    stage.ExpectLog(error);
    Start(/*asGuest=*/true);
    stage.PassUntil([&] { return stage.Http.Count("GET", path) + stage.Http.Count("POST", path) > earlierRequests; });
    KvApp::Auth().LogoutGameUser();
    if (isReplaced) stage.Await(KvApp::Auth().LoginWithInstallation());
    stage.Pass(1.5);  // the request has failed, and an open lobby has led to the login screen
    stage.SkipTutorial();
    stage.Await(run);
    stage.Pass(1);
    EXPECT_EQ(stage.TextOf("Player"), "Player" + KvApp::Auth().GetGameUserId().substr(0, 4));
  }
}

TEST_F(LoadingTest, GoesOnWithoutARewardThatCantBeClaimed) {
  KvPlayerPrefs::Set("ShouldRetryClaimAdReward", true);
  stage.Services.Add({.Path = "/ads/rewarded", .Times = 1, .Status = 422});
  Start();
  PassUntilLobby();
  EXPECT_TRUE(KvPlayerPrefs::Get("ShouldRetryClaimAdReward", false));

  Start();
  PassUntilLobby();
  stage.PassUntil([&] { return run.IsFinished(); });
  EXPECT_FALSE(KvPlayerPrefs::Get("ShouldRetryClaimAdReward", true));
}

TEST_F(LoadingTest, EndsWhenTheServersAreClosedOrWantANewerGame) {
  int maintenances = 0, updates = 0;
  stage.GetService<SignalDispatcher>().AddListener<ServerMaintenanceSignal>(stage.GetService<GameApiClient>(),
                                                                            [&] { ++maintenances; });
  stage.GetService<SignalDispatcher>().AddListener<RequiredUpdateSignal>(stage.GetService<GameApiClient>(),
                                                                         [&] { ++updates; });
  const auto endsAfter = [&](std::string_view trouble) {
    messages.clear();
    stage.Services.ClearTrouble();
    stage.Services.Add(LocalServices::ParseTrouble(trouble));
    Start();
    stage.PassUntil([&] { return run.IsFinished(); });
    stage.Pass(5);
    EXPECT_TRUE(run.HasSucceeded());
    EXPECT_EQ(failures, Texts{});
    return messages.back();
  };

  EXPECT_EQ(endsAfter("/me update"), "");
  EXPECT_EQ(updates, 1);
  EXPECT_EQ(endsAfter("/configs maintenance"), "LoadingMessage_Config_1");
  EXPECT_EQ(maintenances, 1);
  EXPECT_EQ(endsAfter(R"(/configs status=200 body={"maintenance": true})"), "LoadingMessage_Config_1");
  EXPECT_EQ(maintenances, 2);
}

TEST_F(LoadingTest, EndsWithItsObject) {
  Start();
  stage.Pass(1.0 / 60);
  loading.reset();
  stage.Pass(5);
  EXPECT_TRUE(run.IsFinished());
  EXPECT_FALSE(System<Scenes>().IsLoaded("LobbyUI"));
}

}  // namespace
}  // namespace Gavelon
