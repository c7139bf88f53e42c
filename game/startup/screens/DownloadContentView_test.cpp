#include "game/startup/screens/DownloadContentView.h"

#include <gtest/gtest.h>

#include "engine/assets/RemoteContent.h"
#include "framework/core/signals/SignalDispatcher.h"
#include "game/core/constants/SceneNameConstants.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

using Texts = std::vector<std::string>;

class DownloadContentTest : public testing::Test {
 protected:
  void Offer(double size) {
    ShowPopup(SceneNameConstants::PopupDownloadContent);
    stage.Pass(0.5);
    System<Scenes>().FindFirst<DownloadContentView>()->StartConfig(size, {"Background/miami", "IMPACT SDF"});
  }

  Testing::GameStage stage;
  RemoteContent& content = System<RemoteContent>();
};

TEST_F(DownloadContentTest, TriesAgainAfterAFailureAndGoesOnWhenAllIsThere) {
  bool goesOn = false;
  const Subscription exit =
      stage.GetService<SignalDispatcher>().AddListener<OnExitPopupSignal>([&](auto&) { goesOn = true; });
  content.MissingBytes = 13'107'200;
  content.FailNext(0.37, "The connection was lost");
  Offer(12.5);
  EXPECT_TRUE(stage.Has("12.5 MB"));
  stage.PressBack();
  stage.Tap("Ok");
  EXPECT_FALSE(stage.Find("Ok"));
  stage.PassUntilShown("The download didn't finish.");
  EXPECT_FALSE(stage.Find("Bar"));
  EXPECT_EQ(stage.Events, (Texts{"dlc_accepted",
                                 "dlc_failed package_id=Background/miami,IMPACT SDF download_percent=37 "
                                 "download_time=1 download_message=The connection was lost"}));
  EXPECT_FALSE(goesOn);

  stage.Tap("Ok");
  EXPECT_TRUE(stage.Has("12.5 MB"));
  EXPECT_TRUE(stage.Has("0%"));
  stage.PassUntil([&] { return goesOn; });
  EXPECT_TRUE(stage.Has("100%"));
  EXPECT_EQ(stage.Events.back(), "dlc_successfully_finished");
  stage.Pass(1.1);
  EXPECT_FALSE(System<Scenes>().IsLoaded(SceneNameConstants::PopupDownloadContent));
}

TEST_F(DownloadContentTest, ShowsSizesWithTwoDecimalsAtMost) {
  for (const auto& [size, text] :
       std::map<double, std::string>{{12.5, "12.5 MB"}, {3, "download 3 MB"}, {0.129, "0.13 MB"}}) {
    Offer(size);
    EXPECT_TRUE(stage.Has(text)) << text;
    System<Scenes>().Unload(SceneNameConstants::PopupDownloadContent);
    stage.Pass(0.1);
  }
}

}  // namespace
}  // namespace Gavelon
