#include "game/progression/cities/screens/CitySelectionUI.h"

#include <algorithm>
#include <gtest/gtest.h>

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/localization/Localization.h"
#include "game/ads/IAdsService.h"
#include "game/characters/powers/PowerModel.h"
#include "game/characters/roster/CharacterModel.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/progression/league/LeagueController.h"
#include "testing/GameStage.h"
#include "vendors/ads/ScriptedAdNetwork.h"

namespace Gavelon {
namespace {

using enum PowerSelectorState;

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

// A new player has 20 trophies. 50 open City02, 100 the calculator, 170 "stop", and 260 City03 and the league.
class CitySelection : public testing::Test {
 protected:
  void OpenCities() {
    stage.ChangePlayer([](auto& player) { player.chests.clear(); });  // the lobby would open them first
    stage.LoadConfiguration();
    stage.GetService<CharacterModel>().SetSelectedCharacter("char1");
    stage.GetService<CurrencyModel>().InvalidateCache();
    stage.Await(stage.GetService<CurrencyModel>().Get());
    stage.Open(SceneNameConstants::Lobby);
    stage.Pass(0.6, 0.05);
    stage.Http.Requests.clear();
    stage.Tap("Play");
    stage.Pass(0.4, 0.05);
  }
  // As a player who has seen every opening.
  void OpenCitiesWith(int trophies, const std::function<void(LocalServices::Currencies&)>& change) {
    stage.Credit("trophies", trophies - 20);
    stage.ChangePlayer([&](auto& player) { change(player.currencies); });
    KvPlayerPrefs::Set(PlayerPrefsConstants::LAST_SHOWN_CITY_UNLOCK, 99);
    OpenCities();
    stage.Pass(2, 0.1);  // the locks of new powers burst
  }
  void OpenCitiesWithCoins(int coins) {
    OpenCitiesWith(20, [&](auto& has) { has.softCurrency = coins; });
  }

  int CurrentPage() const { return stage.Get<SnapList>("Pages").CurrentPage(); }
  const std::string& StateOf(const std::string& city) const { return stage.Get<Animator>(city + "/Postcard").State(); }
  PowerSelectorState PickerState(std::string_view path) const { return stage.Get<PowerSelection>(path).State(); }
  bool CanPlay(const std::string& city) const { return stage.Find(city + "/Play")->IsInteractable(); }
  static void LoadVideo() { AdLoader::RequestRewardedAd(); }

  // Starts a match, and returns the query with which its seat was requested.
  std::string Play(const std::string& city) {
    stage.Tap(city + "/Play");
    stage.PassUntil([] { return IsOpen(SceneNameConstants::GameMain); });
    for (const HttpRequest& request : stage.Http.Requests)
      if (const auto query = request.Url.find("city="); query != std::string::npos) return request.Url.substr(query);
    return {};
  }

  Testing::GameStage stage;
};

TEST_F(CitySelection, ANewPlayerSeesOneOpenCityTheLevelsOfTheOthersAndAPromise) {
  OpenCities();
  EXPECT_EQ(StateOf("City01"), "Unlock");
  EXPECT_EQ(stage.TextOf("City01/Greeting/Name"), "Dustwick");
  EXPECT_EQ(stage.TextOf("City01/Fee"), "$30");
  EXPECT_EQ(stage.TextOf("City01/MinimumMoney"), "+ $600 to bid");

  stage.TapAt({1040, 1000});  // on the card that peeks in
  stage.Pass(0.6, 0.05);
  EXPECT_EQ(CurrentPage(), 1);
  EXPECT_EQ(stage.TextOf("City02/Level"), "3");
  EXPECT_EQ(stage.Get<Image>("City02/Photo").Style.greyness, 1);
  EXPECT_FALSE(stage.Find("City02/Play"));

  stage.TapAt({40, 290});  // on the edge of the first card's Play
  stage.Pass(0.6, 0.05);
  EXPECT_EQ(CurrentPage(), 0);
  stage.Get<SnapList>("Pages").GoToPage(99, false);
  EXPECT_EQ(stage.TextOf("ComingSoon/Title"), "Coming soon");
}

TEST_F(CitySelection, TheButtonAndTheBackKeyReturnToTheLobby) {
  OpenCities();
  stage.Tap("Back");
  stage.Pass(0.1);
  EXPECT_FALSE(IsOpen(SceneNameConstants::ProgressionUI));
  stage.Tap("Play");
  stage.Pass(0.1);
  stage.PressBack();
  stage.Pass(0.1);
  EXPECT_FALSE(IsOpen(SceneNameConstants::ProgressionUI) || IsOpen(SceneNameConstants::LeaveGamePopup));
  stage.PressBack();
  stage.Pass(0.1);
  EXPECT_TRUE(IsOpen(SceneNameConstants::LeaveGamePopup));
}

TEST_F(CitySelection, OnlyTheNewestCityPlaysItsOpeningAndOnlyOnce) {
  stage.Credit("trophies", 240);
  OpenCities();
  EXPECT_EQ(CurrentPage(), 2);
  EXPECT_EQ(StateOf("City02"), "Unlock");
  EXPECT_EQ(stage.TextOf("City03/Level"), "6");
  stage.PassUntil([&] { return StateOf("City03") == "Unlock"; }, 3);
  stage.Pass(0.1);
  EXPECT_FALSE(stage.Find("City03/Locked"));
  EXPECT_EQ(stage.Get<Image>("City03/Photo").Style.greyness, 0);
  EXPECT_EQ(stage.TextOf("City03/Fee"), "$140");

  stage.Restart();
  OpenCities();
  EXPECT_EQ(CurrentPage(), 2);
  EXPECT_EQ(StateOf("City03"), "Unlock");
}

TEST_F(CitySelection, WithoutAnOpenCityTheFirstCardIsLocked) {
  stage.ChangePlayer([](auto& player) { player.currencies.cities.clear(); });
  OpenCities();
  EXPECT_EQ(CurrentPage(), 0);
  EXPECT_EQ(StateOf("City01"), "Locked");
}

TEST_F(CitySelection, PlayNeedsTheMinimumOnTopOfTheFee) {
  OpenCitiesWithCoins(629);
  EXPECT_FALSE(CanPlay("City01"));
  EXPECT_TRUE(stage.Has("Not enough coins"));

  stage.Credit("softCurrency", 1);
  stage.GetService<CurrencyModel>().InvalidateCache();
  stage.Pass(0.1);
  EXPECT_FALSE(stage.Has("Not enough coins") || stage.Find("WatchVideo"));
  EXPECT_EQ(Play("City01"), "city=City01&power0=&power1=")
      << "the player has uses of both powers, but they are still locked";
}

TEST_F(CitySelection, APlayerWithoutCoinsWatchesAVideoAndCanPlay) {
  OpenCitiesWithCoins(0);
  stage.Tap("WatchVideo");  // none has been loaded, and the tap requests one
  stage.Pass(0.5, 0.05);
  EXPECT_EQ(stage.TextOf("WatchVideo"), "No video.\nTry again");

  for (const double watchedFor : {1.0, 5.2}) {
    stage.Pass(0.5, 0.05);
    EXPECT_FALSE(CanPlay("City01"));
    stage.Tap("WatchVideo");
    stage.Pass(watchedFor, 0.1);
    EXPECT_FALSE(stage.Find("WatchVideo"));
    stage.Tap("CloseAd");
    stage.Pass(1.5, 0.05);
  }
  EXPECT_EQ(stage.Http.Count("POST", "/ads/rewarded"), 1);
  EXPECT_FALSE(stage.Has("Not enough coins") || stage.Find("WatchVideo") || stage.Find("WaitingForVideo"));
  stage.PassUntil([&] { return stage.TextOf("CitySelection/SoftCurrency") == "630"; });
  Play("City01");
}

TEST_F(CitySelection, AfterAVideoEachCardGoesByTheNewBalance) {
  OpenCitiesWith(50, [](auto& has) { has.softCurrency = 0; });
  LoadVideo();
  Vendors::ScriptedAdNetwork::Current().Script = {.RewardAt = 0.1};
  stage.Pass(0.1);
  stage.Tap("City02/WatchVideo");
  stage.Pass(1.5, 0.05);
  EXPECT_TRUE(CanPlay("City01"));
  EXPECT_FALSE(CanPlay("City02"));
  EXPECT_TRUE(stage.Find("City02/WatchVideo"));
}

TEST_F(CitySelection, AVideoIsClaimedAlsoWhenTheScreenHasClosed) {
  OpenCitiesWithCoins(0);
  LoadVideo();
  Vendors::ScriptedAdNetwork::Current().Script = {.RewardAt = 0.1};
  stage.Pass(0.1);
  stage.Tap("WatchVideo");
  stage.Tap("Back");
  stage.PassUntil([&] { return stage.StoredPlayer().currencies.softCurrency == 630; }, 2);
}

TEST_F(CitySelection, AFailedClaimLeadsToTheRouterWhichRepeatsIt) {
  OpenCitiesWithCoins(0);
  LoadVideo();
  Vendors::ScriptedAdNetwork::Current().Script = {.RewardAt = 0.1};
  stage.Services.Add({.Path = "/ads/rewarded", .Times = 1, .Status = 422});
  stage.Pass(0.1);
  stage.Tap("WatchVideo");
  stage.PassUntil([] { return !IsOpen(SceneNameConstants::ProgressionUI); });
  EXPECT_EQ(stage.StoredPlayer().currencies.softCurrency, 0);
  stage.PassUntil([&] { return stage.StoredPlayer().currencies.softCurrency == 630; }, 30);
}

TEST_F(CitySelection, TheDefaultPowerIsStopIfThePlayerCanUseIt) {
  const std::tuple<int, int, int, PowerSelectorState, PowerSelectorState> cases[] = {
      // trophies, uses of the calculator and of "stop", and their states
      {100, 2, 1, Selected, NotSelected},
      {170, 2, 1, NotSelected, Selected},
      {170, 2, 0, Selected, BuyMore},
      {170, 0, 0, BuyMore, BuyMore},
  };
  for (const auto& [trophies, calculators, stops, calculator, stop] : cases) {
    stage.Credit("trophies", trophies - stage.StoredPlayer().currencies.trophies);
    OpenCitiesWith(20, [&](auto& has) { has.calculatorPower = calculators, has.stopPower = stops; });
    EXPECT_EQ(PickerState("City02/calculator"), calculator) << trophies << " " << calculators << " " << stops;
    EXPECT_EQ(PickerState("City02/stop"), stop) << trophies << " " << calculators << " " << stops;
  }
}

TEST_F(CitySelection, ALockedPowerNamesItsLevelAndCannotBePicked) {
  OpenCitiesWith(100, [](auto&) {});
  EXPECT_EQ(stage.TextOf("City02/stop/Level"), "Opens at level 5");
  stage.Tap("City02/stop/FeatureLock");
  EXPECT_EQ(PickerState("City02/stop"), NotSelected);
  stage.Tap("City02/calculator");  // deselects it
  EXPECT_EQ(Play("City02"), "city=City02&power0=&power1=");
}

TEST_F(CitySelection, PowersAreNamedInTheLanguageOfTheGame) {
  OpenCitiesWith(170, [](auto&) {});
  EXPECT_EQ(stage.TextOf("City02/stop/Name"), "Bid Boom");
  Localization::SetCurrentLanguage("ru");
  EXPECT_EQ(stage.TextOf("City02/stop/Name"), "Бидабум");
}

TEST_F(CitySelection, APurchasedPowerIsSelectedAndNoCardOffersItAnyMore) {
  OpenCitiesWith(170, [](auto& has) { has.calculatorPower = 0; });
  for (const char* answer : {"Close", "Buy"}) {
    EXPECT_EQ(PickerState("City02/stop"), Selected);
    stage.Tap("City02/calculator");
    stage.Pass(0.6, 0.05);
    stage.Tap(answer);
    stage.PassUntil([] { return !IsOpen(SceneNameConstants::PopupBuyMorePowers); });
  }
  EXPECT_EQ(PickerState("City02/stop"), NotSelected);
  EXPECT_EQ(PickerState("City01/calculator"), NotSelected);

  stage.Tap("City02/PowersInfo");
  stage.Pass(0.6, 0.05);
  EXPECT_TRUE(IsOpen(SceneNameConstants::PopupPowersInfo));
  stage.Await(System<Scenes>().Unload(SceneNameConstants::PopupPowersInfo));
  EXPECT_EQ(Play("City02"), "city=City02&power0=calculator&power1=");
  EXPECT_EQ(stage.GetService<PowerModel>().GetSelectedPower(), "calculator");
}

TEST_F(CitySelection, EightOpenCardsShareOneLeagueRequest) {
  stage.Await(stage.GetService<CurrencyModel>().Get());
  stage.Pass(0.1);
  stage.Http.Requests.clear();  // the notifications have asked for the league, too
  OpenCitiesWith(30'000, [](auto&) {});
  EXPECT_EQ(std::ranges::count_if(stage.Http.Requests, [](auto& request) { return request.Url.contains("/league/"); }),
            1);
  for (int city = 1; city <= 8; ++city) EXPECT_TRUE(stage.Find(Format("City0{0}/LeagueTag", city))) << city;
}

TEST_F(CitySelection, TheLeagueTagShowsTheDivisionOfTheNextMatch) {
  OpenCities();
  GetPlayerLeagueResult league{.minimumLevelToJoinLeague = 5};
  league.currentLeague.id = "now";
  league.currentLeague.config.Divisions = {{.Id = "Brass", .GroupSize = 10, .Promotes = 2, .Demotes = 2}};
  const std::tuple<LeagueStatus, int, const char*, int, const char*> cases[] = {
      // the season, the player's rank, group and position, and the tag
      {LeagueStatus::ACTIVE, 5, "now-1", 1, "League/Icons/Brass"},
      {LeagueStatus::ACTIVE, 4, "now-1", 1, ""},
      {LeagueStatus::SCHEDULED, 5, "now-1", 1, ""},
      {LeagueStatus::ACTIVE, 5, "last-1", 1, "League/Icons/Metal"},
      {LeagueStatus::ACTIVE, 5, "last-1", 5, "League/Icons/Brass"},
      {LeagueStatus::ACTIVE, 5, "last-1", 10, "League/Icons/Wood"},
  };
  for (const auto& [status, rank, group, position, tag] : cases) {
    league.currentLeague.status = status;
    league.playerLeague = {.id = "me", .group = group, .scores = {{.userId = "me", .position = position}}};
    stage.Get<CityPanelUI>("City01/Postcard").SetLeagueTagState(league, rank);
    stage.Pass(0.05);
    EXPECT_EQ(stage.Find("LeagueTag") ? stage.Get<Image>("LeagueTag").Style.picture->Key : "", tag);
  }
}

}  // namespace
}  // namespace Gavelon
