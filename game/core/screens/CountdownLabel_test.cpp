#include "game/core/screens/CountdownLabel.h"

#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "framework/services/localization/Localization.h"
#include "testing/Stage.h"

namespace Gavelon {
namespace {

class CountdownLabelTest : public testing::Test {
 protected:
  CountdownLabelTest() {
    countdown.text = AddText(object, "TimeLeft", "");
    countdown.Finished.Listen(object, [this] { ++finishes; });
  }
  void StartFor(double seconds) { countdown.Start(System<Clock>().UtcNow() + TimeSpan::FromSeconds(seconds)); }
  std::string Shown() const { return countdown.text->Text(); }

  Testing::Stage stage;
  Object& object = System<Scenes>().CreateObject("Chest");
  CountdownLabel& countdown = object.Add<CountdownLabel>();
  int finishes = 0;
};

TEST_F(CountdownLabelTest, CountsDownToTheLatestEndAndFinishesOnce) {
  StartFor(2);
  StartFor(65.5);
  EXPECT_EQ(Shown(), "01:05");
  stage.Pass(3.3);
  EXPECT_EQ(Shown(), "01:02");
  EXPECT_EQ(finishes, 0);

  object.SetActive(false);
  stage.Pass(100, 1);
  EXPECT_EQ(finishes, 0);
  object.SetActive(true);
  EXPECT_EQ(Shown(), "00:00");
  object.SetActive(false);
  object.SetActive(true);
  stage.Pass(3);
  EXPECT_EQ(finishes, 1);
}

TEST_F(CountdownLabelTest, FormatsATextWithoutSecondsOnlyWhenItChanges) {
  Localization::Init();
  int formats = 0;
  countdown.format = [&](TimeSpan left) { return ++formats, TimerUtils::FormatTimerTextLetters(left, false); };
  StartFor(3600 + 90.5);
  formats = 0;
  stage.Pass(25);
  EXPECT_EQ(formats, 0);
  EXPECT_EQ(Shown(), "1h 01m");

  Localization::SetCurrentLanguage("ru");
  EXPECT_EQ(Shown(), "1ч 01м");
  Localization::SetCurrentLanguage("en");
  for (const char* expected : {"1h 00m", "59m"}) {
    stage.Pass(60);
    EXPECT_TRUE(Shown().starts_with(expected)) << Shown();
  }
  const std::string before = Shown();
  stage.Pass(1.1);
  EXPECT_NE(Shown(), before) << "the last hour has seconds";
}

TEST_F(CountdownLabelTest, AListenerMayStopOrRestartIt) {
  countdown.format = [](TimeSpan left) { return std::to_string(left.Seconds()) + " s"; };
  Subscription listener = countdown.Ticked.Listen([&] { countdown.Stop(); });
  StartFor(2.5);
  stage.Pass(5);
  EXPECT_EQ(Shown(), "2 s");
  EXPECT_EQ(finishes, 0);

  listener = countdown.Finished.Listen([&] { StartFor(30.5); });
  StartFor(-1);
  stage.Pass(1.3);
  EXPECT_EQ(Shown(), "29 s");
  EXPECT_EQ(finishes, 1);
}

}  // namespace
}  // namespace Gavelon
