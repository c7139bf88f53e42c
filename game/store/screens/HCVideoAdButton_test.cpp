#include "game/store/screens/HCVideoAdButton.h"

#include <gtest/gtest.h>

#include "framework/core/signals/SignalBoard.h"
#include "framework/services/localization/Localization.h"
#include "game/ads/IAdsService.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/onboarding/OnboardingDAO.h"
#include "game/store/StoreSignals.h"
#include "testing/GameStage.h"
#include "vendors/ads/ScriptedAdNetwork.h"

namespace Gavelon {
namespace {

class VideoButtonTest : public testing::Test {
 protected:
  void OpenLobby(std::string config = R"({"IsActive": true, "ProductId": "lobby-gems"})") {
    stage.RemoteValues["LobbyHCAdRemoteConfig"] = std::move(config);
    stage.LoadConfiguration();
    AdLoader::RequestAds();
    stage.Open(SceneNameConstants::Lobby);
    stage.PassUntil([&] { return stage.Find("Play") && stage.Find("Play")->IsInteractable(); });
    stage.Pass(1);
  }
  void Watch(std::string_view result) {
    stage.Tap("VideoForGems");
    stage.PassUntilShown(result);
    stage.Pass(0.5);
    stage.PressBack();
    stage.Pass(1);
  }

  Testing::GameStage stage;
};

TEST_F(VideoButtonTest, PaysGemsForAVideoUntilTheDailyLimit) {
  OnboardingDAO().SetCurrentStep(OnboardingSteps::Finished);  // only the pawn shop's part is still to come
  KvPlayerPrefs::Set(PlayerPrefsConstants::HAS_SHOWN_TUTORIAL, false);
  OpenLobby();
  EXPECT_FALSE(stage.Find("Store/NewOffer")) << "not before the tutorial is finished";
  EXPECT_EQ(stage.TextOf("VideoOffer/Reward"), "2 gems");
  Localization::SetCurrentLanguage("ja");
  EXPECT_EQ(stage.TextOf("VideoOffer/Reward"), "2 ジェム");
  Localization::SetCurrentLanguage("en");

  int bought = 0;
  const auto listening =
      stage.GetService<SignalBoard>().AddPublishListener<BuyHcSignal>([&](const BuyHcSignal&) { ++bought; });
  auto& ads = Vendors::ScriptedAdNetwork::Current();
  ads.Script = Vendors::AdScript{};
  Watch("has to play to the end");
  EXPECT_EQ(bought, 0);
  ads.Script = Vendors::AdScript{.RewardAt = 0.1};
  const int gems = stage.StoredPlayer().currencies.hardCurrency;
  for (int i = 0; i < 5; ++i) Watch("It's yours");
  EXPECT_EQ(bought, 5);
  EXPECT_EQ(stage.StoredPlayer().currencies.hardCurrency, gems + 10);
  EXPECT_FALSE(stage.Find("VideoForGems")->IsInteractable());
  System<Clock>().Sleep(TimeSpan::FromDays(1) - System<Clock>().UtcNow().TimeOfDay());
  stage.Pass(0.1);
  EXPECT_TRUE(stage.Find("VideoForGems")->IsInteractable()) << "after midnight UTC, in a lobby that has stayed open";
}

TEST_F(VideoButtonTest, IsThereOnlyForAnOfferThatCanBeShown) {
  for (const char* config :
       {R"({"IsActive": false, "ProductId": "lobby-gems"})", R"({"ProductId": "lobby-gems"})", R"({"IsActive": true})",
        R"({"IsActive": true, "ProductId": "unknown"})", R"({"IsActive": true, "ProductId": "pawnshop-sell-items"})"}) {
    OpenLobby(config);
    EXPECT_FALSE(stage.Find("VideoForGems")) << config;
  }
}

}  // namespace
}  // namespace Gavelon
