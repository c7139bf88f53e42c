#include "game/progression/gacha/screens/GachaReveal.h"

#include <gtest/gtest.h>

#include "framework/core/app/KvApp.h"
#include "framework/core/audio/IAudioManager.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/gacha/GachaSignals.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

class GachaRevealTest : public testing::Test {
 protected:
  GachaRevealTest() {
    stage.LoadConfiguration();
    System<Scenes>().Register("Street", [](Object&) {});
    stage.Open("Street");
  }

  Task<> Reveal(std::vector<GachaRewardResponse> rewards) {
    return RevealChest({{std::move(rewards), {}},
                        *stage.GetService<GachaRepository>().GetConfig("wooden"),
                        EarnedClaims::Note("/gacha/wooden/actions/open", "{}", "wooden")});
  }
  static bool IsOpen() { return System<Scenes>().IsLoaded(SceneNameConstants::GachaOpen); }
  void TapAfter(double seconds) {
    stage.Pass(seconds);
    stage.TapAt({540, 900});
  }
  // All amounts on the cards, and then how many cards are left in the chest.
  std::string Cards() {
    std::string amounts;
    for (const std::string& text : stage.Texts())
      if (std::isdigit(text.front()) || text.front() == '$') amounts += text + " ";
    return amounts;
  }

  Testing::GameStage stage;
  int closes = 0;
  Subscription closing = stage.GetService<SignalDispatcher>().AddListener<OnCloseGachaOpenBoxView>([&] { ++closes; });
  const std::vector<GachaRewardResponse> three{
      {"softCurrency", "currency", "375"}, {"char4", "characterToken", "12"}, {"stopPower", "currency", "2"}};
};

TEST_F(GachaRevealTest, EachTapBringsACardAndTheLastOnesShowAllAndClose) {
  const auto reveal = Reveal(three);
  stage.Pass(0.3);
  EXPECT_TRUE(KvApp::Audio().IsSoundPlaying("sfx_gacha_wooden_fall"));
  EXPECT_FALSE(KvApp::Audio().IsSoundPlaying("sfx_gacha_basic_fall"));
  stage.Pass(5);
  EXPECT_EQ(Cards(), "") << "the chest waits for a tap";
  for (const char* cards : {"$375 2 ", "12 1 ", "2 ", "$375 12 2 "}) {
    stage.TapAt({540, 900});
    stage.Pass(3);
    EXPECT_EQ(Cards(), cards);
  }
  EXPECT_EQ(closes, 0);
  stage.TapAt({540, 900});
  stage.Await(reveal, 1);
  EXPECT_EQ(closes, 1);
}

TEST_F(GachaRevealTest, TheBackKeySkipsToAllCardsOnlyBetweenTwoPauses) {
  const auto reveal = Reveal(three);
  stage.Pass(0.5);
  stage.PressBack();
  stage.Pass(3);
  EXPECT_EQ(Cards(), "") << "the chest has to be opened";
  stage.TapAt({540, 900});
  stage.Pass(0.5);
  stage.PressBack();
  stage.Pass(0.6);
  stage.PressBack();
  stage.Pass(3);
  EXPECT_EQ(Cards(), "$375 12 2 ") << "the key does nothing while the cards are dealt";
  stage.PressBack();
  stage.Await(reveal, 1);
}

TEST_F(GachaRevealTest, ARewardWithoutACardIsLeftOut) {
  stage.ExpectLog("softCurrency of type currency, amount many");
  stage.ExpectLog("riddle of type mystery, amount 3");
  const auto reveal = Reveal({{"softCurrency", "currency", "many"}, {"riddle", "mystery", "3"}, three[1]});
  TapAfter(2);
  TapAfter(2);
  stage.Pass(2);
  EXPECT_EQ(Cards(), "12 ");
  TapAfter(0);
  stage.Await(reveal, 1);

  const auto empty = Reveal({});
  for (int i = 0; i < 3; ++i) TapAfter(2);
  stage.Await(empty, 1);
}

TEST_F(GachaRevealTest, RevealsTakeTurnsUntilTheScreenIsReplaced) {
  const auto first = Reveal({three[0]}), second = Reveal({three[1]}), third = Reveal({three[2]});
  for (int i = 0; i < 3; ++i) TapAfter(2);
  stage.Await(first, 1);
  EXPECT_EQ(closes, 1);
  TapAfter(2);
  stage.Pass(2);
  EXPECT_EQ(Cards(), "12 ");

  stage.Open("Street");
  stage.Pass(1);
  EXPECT_FALSE(IsOpen());
  EXPECT_EQ(closes, 2);
  EXPECT_TRUE(second.IsFinished() && third.IsFinished());
}

}  // namespace
}  // namespace Gavelon
