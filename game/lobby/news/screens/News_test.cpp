#include <gtest/gtest.h>

#include "framework/core/persistence/KvPlayerPrefs.h"
#include "framework/services/localization/Localization.h"
#include "game/core/constants/PlayerPrefsConstants.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencyModel.h"
#include "game/lobby/news/SurveyService.h"
#include "game/settings/screens/WebViewController.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class NewsTest : public testing::Test {
 protected:
  void OpenLobby() {
    stage.LoadConfiguration();
    stage.Open(SceneNameConstants::Lobby);
    stage.PassUntil([&] { return stage.Find("Play") && stage.Find("Play")->IsInteractable(); });
    stage.Pass(0.5);
  }
  void Publish(std::string address, int version = 3) {
    stage.RemoteValues["CurrentNews"] = JsonObject("URL", address, "version", version);
    OpenLobby();
  }
  void OpenNews() {
    stage.Tap("News");
    stage.Pass(1);
  }
  void ExpectClosed(const char* scene) {
    stage.Pass(1);
    EXPECT_FALSE(System<Scenes>().IsLoaded(scene));
    EXPECT_TRUE(System<Scenes>().IsLoaded(SceneNameConstants::Lobby));
  }

  Testing::GameStage stage;
};

TEST_F(NewsTest, ShowABadgeUntilTheVersionHasBeenOpened) {
  Publish("", 3);
  EXPECT_FALSE(stage.Find("News"));
  KvPlayerPrefs::Set(PlayerPrefsConstants::LAST_SHOWN_NEWS_VERSION, 2.0f);
  Publish("http://services.test/pages/news", 3);
  EXPECT_TRUE(stage.Find("News/Unread"));
  OpenNews();
  EXPECT_TRUE(stage.Has("The Yard Gazette"));
  EXPECT_FALSE(stage.Find("Spinner"));
  stage.Tap("Close");
  ExpectClosed(SceneNameConstants::NewsPopup);
  EXPECT_FALSE(stage.Find("News/Unread"));

  OpenLobby();
  EXPECT_FALSE(stage.Find("News/Unread"));
  Publish("http://services.test/pages/news", 4);
  EXPECT_TRUE(stage.Find("News/Unread"));
  OpenNews();
  stage.PressBack();
  ExpectClosed(SceneNameConstants::NewsPopup);
}

TEST_F(NewsTest, AreInTheLanguageOfTheGame) {
  Localization::SetCurrentLanguage("ru");
  Publish("http://services.test/pages/news");
  OpenNews();
  EXPECT_TRUE(stage.Has("Вестник складов"));
}

TEST_F(NewsTest, APageThatCannotBeShownSaysSoAndCanBeClosed) {
  for (const char* address :
       {"http://services.test/pages/missing", "file:///etc/passwd", "http://services.test/pages/news"}) {
    Publish(address);
    if (address == std::string_view("http://services.test/pages/news"))
      stage.Services.Add({.Path = "/pages/news", .Drop = true});
    OpenNews();
    stage.PassUntilShown("This page can't be reached", 30);
    EXPECT_FALSE(stage.Find("Page/Spinner"));
    stage.Tap("Close");
    ExpectClosed(SceneNameConstants::NewsPopup);
  }
}

TEST_F(NewsTest, APageThatNeverAnswersCanBeClosedAndALongOneIsCutShort) {
  Publish("http://services.test/pages/news");
  stage.Services.Add({.Path = "/pages/news", .Delay = 1000});
  OpenNews();
  EXPECT_TRUE(stage.Find("Page/Spinner"));
  stage.PressBack();
  ExpectClosed(SceneNameConstants::NewsPopup);

  std::string page = "<title>Long</title>";
  while (page.size() < 10'000'000) page += "<p>Lot after lot after lot <b>sold</b>";
  stage.Services.Add({.Path = "/pages/news", .Status = 200, .Body = page});
  OpenNews();
  stage.PassUntilShown("Lot after lot after lot sold");
  EXPECT_TRUE(stage.Find("WebViewObject"));
  stage.Tap("Close");
  ExpectClosed(SceneNameConstants::NewsPopup);
}

TEST_F(NewsTest, ASurveyIsThereOnlyAtItsRank) {
  stage.RemoteValues["SurveyRemoteConfig"] =
      JsonObject("milestone_03_survey_link", std::string("http://services.test/pages/survey"));
  for (const int rank : {2, 3, 4}) {
    stage.ChangePlayer([&](LocalServices::Player& player) { player.currencies.rank = rank; });
    stage.GetService<CurrencyModel>().InvalidateCache();
    OpenLobby();
    EXPECT_EQ(stage.Find("Survey") != nullptr, rank == 3) << rank;
    if (rank != 3) continue;
    stage.Events.clear();
    stage.Tap("Survey");
    stage.PassUntilShown("One minute for the auctioneer");
    EXPECT_EQ(stage.Events, std::vector<std::string>{"survey_button_click survey_title=milestone_03_survey_link"});
    stage.Tap("Close");
    ExpectClosed(SceneNameConstants::SurveyScene);
  }
  EXPECT_EQ(SurveyService::GetSurveyKey(0), "milestone_00_survey_link");
  EXPECT_EQ(SurveyService::GetSurveyKey(100), "milestone_100_survey_link");
}

TEST(WebViewController, PlacesThePage) {
  using Vendors::WebViewMargins;
  EXPECT_EQ(WebViewController::MarginsOfBody({0, 0, 1080, 1920}, {1080, 1920}), WebViewMargins());
  EXPECT_EQ(WebViewController::MarginsOfBody({40.5f, 100, 1000, 1700}, {1080, 1920}),
            (WebViewMargins{.Left = 40, .Top = 120, .Right = 39, .Bottom = 100}));
  EXPECT_EQ(WebViewController::MarginsBelowHeader(151, 0.5f), WebViewMargins{.Top = 75});
}

}  // namespace
}  // namespace Gavelon
