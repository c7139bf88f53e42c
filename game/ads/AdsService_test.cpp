#include "game/ads/AdsService.h"

#include <algorithm>
#include <cstdlib>
#include <gtest/gtest.h>
#include <regex>

#include "engine/ui/Widgets.h"
#include "framework/core/app/ISession.h"
#include "framework/core/app/KvApp.h"
#include "framework/core/persistence/KvObjectSerializer.h"
#include "framework/core/ui/KvBackKeyManager.h"
#include "framework/services/consent/IPrivacyPolicy.h"
#include "game/ads/SdkMediator.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/router/RouterService.h"
#include "testing/GameStage.h"
#include "vendors/ads/AdSheet.h"
#include "vendors/ads/ScriptedAdNetwork.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;
using Vendors::AdScript;

Vendors::ScriptedAdNetwork& Network() { return Vendors::ScriptedAdNetwork::Current(); }
AdsService& Ads() { return dynamic_cast<AdsService&>(GameServices::GetService<IAdsService>()); }

class AdsTest : public testing::Test {
 protected:
  void LoadAds() {
    stage.Pass(0.05);
    AdLoader::RequestAds();
    stage.Pass(0.05);
  }
  bool PlayVideo(AdScript script = {.RewardAt = 0.1}) {
    LoadAds();
    Network().Script = script;
    return stage.Await(Ads().ShowRewardedVideo("Shop~SC"));
  }
  long Logged(std::string_view text) const {
    return std::ranges::count_if(stage.Log(), [&](auto& line) { return line.contains(text); });
  }
  // The ad events since the last call, with "ID" for the random ids and "VIDEO" for the id of the rewarded unit.
  Texts TakeEvents() {
    Texts events;
    for (const std::string& event : std::exchange(stage.Events, {})) {
      if (!event.starts_with("kv_ads_")) continue;
      const std::string withoutIds = std::regex_replace(event, std::regex("_id=[^ ]+ [^ ]+"), "_id=ID");
      events.push_back(std::regex_replace(withoutIds, std::regex(Ads().RewardedAdUnitId()), "VIDEO"));
    }
    return events;
  }
  // The session order, the session's order at the placement and the user order of the last impression.
  std::string LastOrders() const {
    const std::regex impression(R"(kv_ads_impression .*loc_order=(\d+) tadsession_order=(\d+).*user_order=(\d+).*)");
    std::string orders;
    for (const std::string& event : stage.Events)
      if (std::regex_match(event, impression)) orders = std::regex_replace(event, impression, "$2 $1 $3");
    return orders;
  }
  static std::string StoredCounts() {
    return LibraryDatabase::Instance().LoadById<KvObjectToDisk>(MediatorInfoState::StorageKey)->data;
  }
  static void StoreCounts(std::string text) {
    LibraryDatabase::Instance().InsertData(KvObjectToDisk{MediatorInfoState::StorageKey, std::move(text)});
  }

  Testing::GameStage stage;
};

TEST_F(AdsTest, EveryVideoEndsWithOneResultAndLoadsTheNext) {
  const std::tuple<const char*, AdScript, bool> cases[] = {
      {"rewarded, then closed", {.RewardAt = 0.1, .CloseAt = 0.5}, true},
      {"rewarded 0.5 s after the closing", {.RewardAt = 1, .CloseAt = 0.5}, true},
      {"rewarded 2 s after the closing", {.RewardAt = 2.5, .CloseAt = 0.5}, false},
      {"closed early", {}, false},
      {"not displayed", {.CloseAt = 600, .DisplayError = -4}, false},
  };
  for (const auto& [name, script, isRewarded] : cases) {
    EXPECT_EQ(PlayVideo(script), isRewarded) << name;
    stage.Pass(1.5, 0.1);
    EXPECT_TRUE(Ads().CanShowVideoAd()) << name;
  }
}

TEST_F(AdsTest, WithoutAVideoTheResultIsFalseAtOnce) {
  EXPECT_FALSE(Ads().ShowRewardedVideo("").Result());
  Ads().ShowInterstitialVideo("");
  stage.Pass(2, 0.1);
  EXPECT_EQ(Logged("Do not have cached ad! " + Ads().RewardedAdUnitId()), 1);
  EXPECT_EQ(Logged("Do not have cached ad! " + Ads().InterstitialAdUnitId()), 1);
  EXPECT_EQ(TakeEvents(), Texts{}) << "nothing is requested";
}

TEST_F(AdsTest, ThereAreNoAdsUntilTheMediationHasStarted) {
  stage.Restart();
  EXPECT_FALSE(GameServices::FindService<Aurvex::IRewardedAdapter>());
  for (const char* kind : {"Rewarded", "Interstitial", "Rewarded"})
    stage.ExpectLog(Format("{0} Provider is not initialized!", kind));
  AdLoader::RequestAds();
  EXPECT_FALSE(Ads().ShowRewardedVideo("").Result());
  stage.Pass(0.1);
  EXPECT_TRUE(stage.GetService<Aurvex::Ads>().Initialized());
  EXPECT_FALSE(Ads().CanShowVideoAd() || Ads().CanShowInterstitialAd());
  EXPECT_NE(&stage.GetService<Aurvex::IInterstitialAdapter>(), &stage.GetService<Aurvex::IRewardedAdapter>());
}

TEST_F(AdsTest, TheMediationGetsItsKeyAndTheConsentThatWasStoredAtTheStart) {
  KvApp::PrivacyPolicy().SetConsent(true);
  EXPECT_EQ(Network().SetUpCalls,
            (Texts{"key", "verbose false", "start", "consent false", "no sale true", "age restriction false"}));
  setenv("adsMediationKey", "hush-hush", 1);
  stage.Restart();
  unsetenv("adsMediationKey");
  EXPECT_EQ(Network().SetUpCalls.at(3), "consent true");
  EXPECT_EQ(Network().Key, "hush-hush");
  EXPECT_EQ(Logged("hush-hush"), 0);
}

TEST_F(AdsTest, AStartThatThrowsIsReportedAndLeavesTheAdsOff) {
  struct ThrowingMediator final : Aurvex::IMediator {
    void Initialize() override { throw std::runtime_error("no library"); }
  } throwing;
  SdkMediator mediator({});
  Network().Exception = std::make_exception_ptr(std::runtime_error("no key"));
  Aurvex::Ads ads;
  Texts failures;
  ads.OnInitializeFailed.Listen(ads,
                                [&](const Aurvex::AurvexException& error) { failures.push_back(error.ToString()); });
  ads.Initialize(mediator);
  ads.Initialize(throwing);
  stage.Pass(0.1);
  EXPECT_FALSE(ads.Initialized());
  EXPECT_EQ(
      failures,
      (Texts{"AurvexException 0001: Unexpected error while initializing SDK Mediator. (std::runtime_error: no key)",
             "AurvexException 0001: Unexpected initialization error. (std::runtime_error: no library)"}));
}

TEST_F(AdsTest, EachRequestGetsOneSignalOrOneWarningAndIsNotRepeated) {
  Texts available;
  const Subscription listening = stage.GetService<SignalDispatcher>().AddListener<OnAdBecomeAvailableSignal>(
      [&](const OnAdBecomeAvailableSignal& signal) { available.push_back(signal.AdLocation); });
  const std::string video = Ads().RewardedAdUnitId();
  Network().LoadError = -5;
  AdLoader::RequestRewardedAd();
  AdLoader::RequestRewardedAd();
  stage.Pass(0.1);
  Network().LoadError.reset();
  stage.Pass(5, 0.5);
  EXPECT_EQ(Logged("Could not cache ad! " + video), 2);
  EXPECT_FALSE(Ads().CanShowVideoAd());

  AdLoader::RequestRewardedAd();
  AdLoader::RequestAds();
  stage.Pass(0.1);
  EXPECT_EQ(available, (Texts{video, video, Ads().InterstitialAdUnitId()}));
}

TEST_F(AdsTest, AnAdapterThatThrowsCostsTheRewardButNotTheNextVideo) {
  struct ThrowingAdapter final : Aurvex::IRewardedAdapter {
    void Load(const std::string&) override { ++loads; }
    bool IsReady(const std::string&) const override { return true; }
    void Show(const std::string&, const std::optional<std::string>&) override { throw std::runtime_error("no view"); }
    int loads = 0;
  } adapter;
  AdsService service(stage.GetService<SignalDispatcher>());
  service.SetRewardedProvider(adapter);
  stage.ExpectLog("Failed to open Video Ad! no view");
  EXPECT_FALSE(service.ShowRewardedVideo("").Result());
  EXPECT_EQ(adapter.loads, 0);
  stage.Pass(1.1, 0.1);
  EXPECT_EQ(adapter.loads, 1);
}

TEST_F(AdsTest, FailuresCarryTheCodeOfTheirKind) {
  Texts codes;
  const auto record = [&](const std::string&, const Aurvex::AurvexException& error) {
    codes.push_back(error.Code + " " + (error.Inner ? "thrown" : error.InternalCode));
  };
  auto& mediator = stage.GetService<SdkMediator>();
  for (SdkAdapter* adapter : {&mediator.Rewarded, &mediator.Interstitial}) {
    const Subscription loads = adapter->OnLoadFailed.Listen(record), shows = adapter->OnShowFailed.Listen(record);
    const auto load = [&] { adapter->Load("unit"), stage.Pass(0.05); };
    Network().LoadError = -5;
    load();
    Network().LoadError.reset();
    load();
    Network().Exception = std::make_exception_ptr(std::runtime_error("thrown"));
    load();
    if (adapter == &mediator.Interstitial)
      for (const char* code : {"2011", "2001"})
        stage.ExpectLog(Format("Failed to display Interstital: AurvexException {0}", code));
    adapter->Show("unit", {});
    Network().Exception = nullptr;
    Network().Script = AdScript{.DisplayError = -4};
    adapter->Show("unit", {});
    stage.Pass(0.3);
  }
  EXPECT_EQ(codes, (Texts{"1000 -5", "1010 thrown", "1011 thrown", "1001 -4",  //
                          "2000 -5", "2010 thrown", "2011 thrown", "2001 -4"}));
}

TEST_F(AdsTest, AVideoIsReportedFromItsLoadToItsImpression) {
  AdLoader::RequestRewardedAd();
  stage.Pass(0.05);
  Ads().ShowRewardedVideo("Shop~SC");
  stage.Pass(0.3);
  stage.Tap("Ad");
  const Texts expected = {
      "kv_ads_cache_started tcache_request_id=ID tadtype=rewarded tadlocation=VIDEO",
      "kv_ads_request tcache_request_id=ID tadnetwork=Mediation tadtype=rewarded tadlocation=VIDEO tadnetwork_order=1",
      ("kv_ads_cache_completed tadlocation=VIDEO tadnetwork=Mediation tadtype=rewarded tcache_completed=1 "
       "tcache_request_id=ID aborted=0 tadnetwork_order=1"),
      "kv_ads_impression_requested tadlocation=VIDEO tadtype=rewarded timpression_id=ID game_location=Shop~SC",
      ("kv_ads_impression_available game_location=Shop~SC tadlocation=VIDEO tadnetwork=Mediation tadsession_order=0 "
       "tadsession_loc_order=0 taduser_order=0 tadtype=rewarded timpression_id=ID tadnetwork_order=1"),
      ("kv_ads_impression tadlocation=VIDEO game_location=Shop~SC tadnetwork=Mediation tadsession_loc_order=0 "
       "tadsession_order=0 tadtype=rewarded taduser_order=0 timpression_id=ID tadnetwork_order=1"),
      ("kv_ads_impression_clicked game_location=VIDEO tadlocation=VIDEO tadtype=rewarded tadnetwork=Mediation "
       "timpression_id=ID tadnetwork_order=1"),
  };
  EXPECT_EQ(TakeEvents(), expected);
}

TEST_F(AdsTest, FailuresAreReportedToo) {
  auto& adapter = stage.GetService<Aurvex::IRewardedAdapter>();
  adapter.Show(Ads().RewardedAdUnitId(), std::nullopt);
  EXPECT_EQ(TakeEvents().back(),
            "kv_ads_lost_impression game_location=VIDEO tadlocation=VIDEO tadtype=rewarded timpression_id=ID");
  Network().LoadError = 204;
  LoadAds();
  EXPECT_TRUE(TakeEvents().back().contains("tcache_completed=0 tcache_request_id=ID aborted=1"));

  Network().LoadError.reset();
  LoadAds();
  Network().Exception = std::make_exception_ptr(AdNetworkException("busy", "17"));
  EXPECT_FALSE(stage.Await(Ads().ShowRewardedVideo("")));
  EXPECT_TRUE(std::ranges::count(
      TakeEvents(),
      "kv_ads_network_error game_location= tadlocation=VIDEO tadtype=rewarded tadnetwork=Mediation timpression_id=ID "
      "tadnetwork_order=1 network_error_code=17"));
  Network().Exception = std::make_exception_ptr(std::runtime_error("busy"));
  adapter.Show(Ads().RewardedAdUnitId(), "");
  EXPECT_TRUE(TakeEvents().back().ends_with(" network_error_code=-666"));
}

TEST_F(AdsTest, EachKindIsCountedForTheSessionAndForTheLifetime) {
  Network().FrequencyCap = 0;
  PlayVideo();
  EXPECT_EQ(LastOrders(), "0 0 0");
  PlayVideo();
  EXPECT_EQ(LastOrders(), "1 1 1");
  Ads().ShowInterstitialVideo("");
  EXPECT_EQ(LastOrders(), "0 0 0");
  stage.Kill();
  PlayVideo();
  EXPECT_EQ(LastOrders(), "0 0 2");
  KvApp::Session().SessionStart();
  PlayVideo();
  EXPECT_EQ(LastOrders(), "0 0 3");
}

TEST_F(AdsTest, TheStoredCountsKeepTheLatestTimesAndSumTheirPlacements) {
  StoreCounts(R"([{"AdType":"Hologram","AdLocation":"a","AdsInLifetime":9},
                  {"AdType":"Rewarded","AdLocation":"old","AdsInLifetime":4}])");
  MediatorInfoState counts(2, KvApp::Session());
  std::vector<DateTime> times;
  for (int i = 0; i < 3; ++i) {
    stage.Pass(1, 1);
    times.push_back(System<Clock>().UtcNow());
    counts.UpdateAdShowInfo(AdTypes::Rewarded, "new");
  }
  EXPECT_EQ(counts.GetAdsCountInLifetime(AdTypes::Rewarded), 7);
  EXPECT_EQ(counts.GetAdsCountInLifetime(AdTypes::Rewarded, "old"), 4);
  EXPECT_EQ(counts.GetAdsCountInSession(AdTypes::Rewarded, "old"), 0);
  EXPECT_EQ(StoredCounts(), R"([{"AdType":"Rewarded","AdLocation":"old","AdsInLifetime":4,"Timestamps":[]},)"
                            R"({"AdType":"Rewarded","AdLocation":"new","AdsInLifetime":3,"Timestamps":)" +
                                ToJson(std::vector{times[1], times[2]}) + "}]");
}

TEST_F(AdsTest, UnreadableCountsCostALogLine) {
  StoreCounts("[{");
  stage.ExpectLog("_MediatorInfoState can't be read");
  stage.Restart();
  EXPECT_TRUE(PlayVideo());
  EXPECT_EQ(LastOrders(), "0 0 0");
}

TEST_F(AdsTest, ThePlaceholderRewardsOnlyAVideoThatRanToItsEnd) {
  bool hasBackKeyReachedGame = false;
  const Subscription backKey = KvBackKeyManager::Instance().RegisterBackKeyEvent([&] { hasBackKeyReachedGame = true; });
  for (const auto& [seconds, isRewarded] : {std::pair{4.9, false}, {5.2, true}}) {
    LoadAds();
    const Task<bool> video = Ads().ShowRewardedVideo("");
    stage.Pass(seconds, 0.05);
    EXPECT_TRUE(stage.Has("Placeholder ad"));
    stage.PressBack();
    stage.Tap("CloseAd");
    EXPECT_EQ(stage.Await(video), isRewarded);
    EXPECT_FALSE(stage.Find("Ad"));
  }
  EXPECT_FALSE(hasBackKeyReachedGame);
}

// A video has earned its reward before the player closes it, so what the reward leads to begins behind it.
TEST_F(AdsTest, NothingPlaysOrOpensBehindAVideo) {
  System<Scenes>().Register("Prize", [](Object& root) { AddPopup(root, "A prize"); }, Layer::Popup);
  Network().FrequencyCap = 0;
  LoadAds();
  const Task<bool> video = Ads().ShowRewardedVideo("");
  stage.Pass(0.5);
  const double time = System<Clock>().GameTime();
  EXPECT_TRUE(stage.Await(video)) << "the game can claim the reward";
  System<Scenes>().LoadAdditive("Prize");
  Ads().ShowInterstitialVideo("");
  stage.Pass(1, 0.1);
  EXPECT_EQ(System<Clock>().GameTime(), time);
  EXPECT_FALSE(System<Scenes>().IsLoaded("Prize"));
  EXPECT_EQ(System<Scenes>().FindAll<Vendors::AdSheet>().size(), 1);

  stage.Tap("CloseAd");
  stage.PassUntilShown("An ad would play here.");
  stage.Pass(Vendors::AdSheet::InterstitialCloseDelay, 0.1);
  stage.Tap("CloseAd");
  stage.PassUntilShown("A prize");
}

TEST_F(AdsTest, AnInterstitialUsesTheDevicesLanguageAndCannotBeClosedAtFirst) {
  System<PlatformInfo>().Language = "ru";
  LoadAds();
  Ads().ShowInterstitialVideo("");
  stage.PassUntil([&] { return stage.Find("Ad") != nullptr; });
  EXPECT_FALSE(stage.Find("CloseAd")) << "in the first frame";
  stage.Pass(Vendors::AdSheet::InterstitialCloseDelay - 0.2, 0.1);
  EXPECT_FALSE(stage.Find("CloseAd"));
  EXPECT_TRUE(stage.Has("Образец рекламы"));
}

TEST_F(AdsTest, NoInterstitialIsReadyForFiveMinutesAfterAVideo) {
  PlayVideo();
  LoadAds();
  System<Clock>().SetUtcNow(System<Clock>().UtcNow() + TimeSpan::FromDays(1));
  stage.Pass(4 * 60, 1);
  EXPECT_FALSE(Ads().CanShowInterstitialAd());
  EXPECT_TRUE(Ads().CanShowVideoAd());
  stage.Pass(60, 1);
  EXPECT_TRUE(Ads().CanShowInterstitialAd());
}

TEST(Interstitial, FollowsAMatchFromTheSecondStartOnWhileTheLobbyLoads) {
  Testing::GameStage stage(Testing::StartAt::FirstFrame);
  const auto route = [&](RoutingSource source) {
    stage.GetService<RouterService>().OpenRouter(source);
    stage.Pass(0.05);
    stage.PassUntil([] { return System<Scenes>().IsLoaded(SceneNameConstants::Lobby); });
  };
  stage.PlayToLobby();
  route(RoutingSource::ResultSend);
  EXPECT_FALSE(stage.Find("Ad"));

  stage.Restart();
  stage.PlayToLobby();
  route(RoutingSource::Initialization);
  EXPECT_FALSE(stage.Find("Ad"));
  route(RoutingSource::ResultSend);
  EXPECT_TRUE(stage.Find("Ad"));
  EXPECT_FALSE(stage.Find("CloseAd"));
  EXPECT_TRUE(std::ranges::any_of(stage.Events, [](auto& event) { return event.contains("=EndAuction|MapScreen"); }));
  stage.Pass(Vendors::AdSheet::InterstitialCloseDelay, 0.1);
  stage.Tap("CloseAd");
  stage.PassUntil([&] { return !stage.Find("Ad"); }, 1);

  route(RoutingSource::ResultSend);
  EXPECT_FALSE(stage.Find("Ad")) << "so soon after the last one";
}

}  // namespace
}  // namespace Gavelon
