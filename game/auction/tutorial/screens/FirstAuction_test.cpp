#include <gtest/gtest.h>

#include "engine/data/Random.h"
#include "framework/core/signals/SignalBoard.h"
#include "game/auction/tutorial/screens/OfflineAuctionController.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/core/currencies/CurrencySignals.h"
#include "game/onboarding/OfflineDaos.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/onboarding/OnboardingSignals.h"
#include "testing/MatchStage.h"
#include "testing/TutorialTap.h"

namespace Gavelon {
namespace {

using Lines = std::vector<std::string>;

class FirstAuctionTest : public testing::Test {
 protected:
  explicit FirstAuctionTest(Testing::StartAt where = Testing::StartAt::SignedIn) : stage(where) {}

  void Open() {
    stage.GetService<SignalDispatcher>().Dispatch(OnCurrencyOfflineSetValuesSignal{{{"softCurrency", 1000}}});
    SwitchToOfflineDaos();
    stage.Events.clear();
    stage.Http.Requests.clear();
    stage.Open(SceneNameConstants::GameMainOffline);
  }

  static bool HasResults() { return System<Scenes>().IsLoaded(SceneNameConstants::ResultsSceneUI); }

  // Lets the player act after every other frame until the results are there.
  void Play(const std::function<void()>& act, double limit = 400) {
    for (double time = 0; !HasResults(); time += 2 * frame) {
      ASSERT_LT(time, limit) << "stuck at: " << testing::PrintToString(stage.Texts());
      stage.Pass(2 * frame, frame);
      act();
    }
    ExpectOutcome();
  }

  void ExpectOutcome() {
    const IAuctionRoom& room = stage.Room();
    EXPECT_TRUE(room.IsOwnLot(0));
    EXPECT_EQ(room.GetLotBidValue(0), 300);
    EXPECT_EQ(room.GetLotProfit(0), 200);
    EXPECT_EQ(room.GetLotOwner(1)->PlayerName, "Morton Quill");
    EXPECT_EQ(OnboardingDAO().GetCurrentStep(), OnboardingSteps::LobbyIntroduction);
    for (const HttpRequest& request : stage.Http.Requests)
      EXPECT_TRUE(request.Method == "GET" || request.Url.contains("/identity/")) << request.Method << request.Url;
  }

  // Taps what the tutorial points at. A step that points at nothing takes any tap.
  void Obey() {
    const auto place = Testing::TutorialTap();
    if (!place) return;
    const auto step = stage.GetService<SignalBoard>().Look<OnOnboardingStepStartedSignal>();
    EXPECT_TRUE(step->HighlightedElements.empty() || stage.Find("Arrow"));
    stage.TapAt(*place);
  }

  Lines Steps() {
    Lines steps;
    for (const std::string& event : stage.Events) {
      if (!event.starts_with("onboarding_step_finished")) continue;
      const size_t from = event.find("step_name=") + 10;
      steps.push_back(event.substr(from, event.find(' ', from) - from));
    }
    return steps;
  }

  double frame = 0.25;
  Testing::MatchStage stage;
};

TEST_F(FirstAuctionTest, APlayerWhoTapsOnlyWhatIsPointedAtGetsThrough) {
  Open();
  Play([this] { Obey(); });
  EXPECT_EQ(Steps(), (Lines{"FTUEAuct1_MortonPresent", "FTUEAuct1_MortonAnim", "FTUEAuct1_AuctionStart",
                            "FTUEAuct1_InspectSwipe", "FTUEAuct1_Bid1", "FTUEAuct1_Bid2", "FTUEAuct1_MortonLetWin",
                            "FTUEAuct1_MortonTease", "FTUEAuct1_GotEpic", "FTUEAuct1_MortonLuck",
                            "FTUEAuct1_MortonNextTime", "FTUEAuct1_CollectItems"}));
}

TEST_F(FirstAuctionTest, APlayerWhoWaitsAMinuteAtEveryStepGetsThrough) {
  Open();
  Play(
      [this] {
        if (!stage.GetService<SignalBoard>().HasPublishedSignal<OnOnboardingStepStartedSignal>()) return;
        stage.Pass(60, 0.5);
        Obey();
      },
      2000);
}

TEST_F(FirstAuctionTest, APlayerWhoBidsWheneverItIsPossibleStillLosesTheSecondLot) {
  Open();
  Play([this] {
    Obey();
    const Widget* bid = stage.Find("BidButton");
    if (bid && System<Display>().Bounds().Contains(bid->ScreenBounds().Center()))
      stage.TapAt(bid->ScreenBounds().Center());
  });
  EXPECT_GT(stage.Room().GetLotBidValue(1), 700);

  Lines free = Steps();
  std::erase_if(free, [](const std::string& step) { return !step.starts_with("FTUEAuct1_Optional"); });
  const auto repeated = std::ranges::unique(free);
  free.erase(repeated.begin(), repeated.end());
  EXPECT_EQ(free, (Lines{"FTUEAuct1_OptionalBid1", "FTUEAuct1_OptionalBid2", "FTUEAuct1_OptionalBid3",
                         "FTUEAuct1_OptionalMissBid"}));
}

// A suite of its own, so that it runs beside the others.
struct AnybodysFirstAuction : FirstAuctionTest {};

TEST_F(AnybodysFirstAuction, GetsThroughWhoeverTapsAnywhereAndPressesBack) {
  frame = stage.WaitingFrame = 2;
  for (int seed = 0; seed < 100 && !HasFailure(); ++seed) {
    SCOPED_TRACE(seed);
    Random random(static_cast<unsigned>(seed));
    auto& input = System<Input>();
    Open();
    stage.PassUntil([&] { return stage.Room().GetAuctionStatus() == AuctionStatus::PLAY; });
    Play([&] {
      for (int taps = random.Int(0, 4); taps > 0; --taps) {
        input.PointerDown({random.Float(0, 1080), random.Float(0, 1920)});
        if (taps == 1 && random.Chance(0.5f)) stage.Pass(frame, frame);
        input.PointerUp({random.Float(0, 1080), random.Float(0, 1920)});
      }
      if (random.Chance(0.2f)) stage.PressBack();
      if (random.Chance(0.5f)) Obey();  // sooner or later, everybody does
    });
  }
}

struct NewPlayersFirstAuction : FirstAuctionTest {
  NewPlayersFirstAuction() : FirstAuctionTest(Testing::StartAt::FirstFrame) {}
};

TEST_F(NewPlayersFirstAuction, BeginsAgainAfterAKillAndIsOverFromTheCollectingOn) {
  Open();
  stage.PassUntilShown("Morton Quill");
  stage.Kill();
  stage.PlayToLobby();
  EXPECT_EQ(OnboardingDAO().GetCurrentStep(), OnboardingSteps::FirstAuction);

  Open();
  stage.PassUntil(
      [this] {
        Obey();
        return System<Scenes>().IsLoaded(SceneNameConstants::CollectUI);
      },
      200);
  stage.Kill();
  stage.PlayToLobby();
  EXPECT_EQ(OnboardingDAO().GetCurrentStep(), OnboardingSteps::LobbyIntroduction);
}

}  // namespace
}  // namespace Gavelon
