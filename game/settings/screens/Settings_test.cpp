#include <gtest/gtest.h>

#include "engine/audio/AudioMixer.h"
#include "engine/data/Encoding.h"
#include "engine/ui/Toggle.h"
#include "framework/core/app/KvApp.h"
#include "framework/services/consent/IPrivacyPolicy.h"
#include "framework/services/identity/IAuthProvider.h"
#include "framework/services/localization/Localization.h"
#include "framework/services/notifications/KvNotificationSystem.h"
#include "game/core/constants/SceneNameConstants.h"
#include "game/progression/gacha/GachaController.h"
#include "game/settings/LanguageSelector.h"
#include "game/settings/screens/PrivacyButton.h"
#include "testing/GameStage.h"

namespace Gavelon {
namespace {

bool IsOpen(std::string_view scene) { return System<Scenes>().IsLoaded(scene); }

class SettingsTest : public testing::Test {
 protected:
  SettingsTest() { OpenSettings(); }

  void OpenSettings() {
    stage.LoadConfiguration();
    stage.Open(SceneNameConstants::Lobby);
    stage.PassUntil([&] { return stage.Find("Play") && stage.Find("Play")->IsInteractable(); });
    stage.Pass(0.5);
    stage.Tap("Settings");
    stage.Pass(0.5);
  }

  struct Choices {
    std::string Language;
    std::optional<float> Volume;
    bool HasNotifications;
    bool operator==(const Choices&) const = default;
  };
  static Choices Current() {
    return {Localization::CurrentLanguage(), System<AudioMixer>().GetFloat("Volume"),
            KvNotificationSystem::Instance().IsNotificationAllowed()};
  }

  Testing::GameStage stage;
};

TEST_F(SettingsTest, EachTapTakesEffectAtOnceAndLasts) {
  const Choices before = Current();
  EXPECT_EQ(before, (Choices{"en", 0.0f, true}));
  stage.Tap("Sound");
  stage.Tap("Notifications");
  EXPECT_EQ(stage.TextOf("Selected"), "English");
  stage.Tap("PreviousLanguage");
  const std::string last = Localization::Languages().back();
  EXPECT_EQ(Current(), (Choices{last, -80.0f, false}));
  EXPECT_TRUE(stage.Has(Localization::GetIn(last, "SettingsSound")));
  EXPECT_TRUE(stage.Has(Localization::GetIn(last, "LobbyPawnShop"))) << "the lobby below changes too";
  EXPECT_FALSE(stage.Has("Pawn shop"));

  stage.Kill();
  OpenSettings();
  EXPECT_EQ(Current(), (Choices{last, -80.0f, false}));
  stage.Restart();
  OpenSettings();
  EXPECT_EQ(Current(), (Choices{last, -80.0f, false})) << "opening the settings changes nothing";
  EXPECT_TRUE(stage.Get<Toggle>("Sound").IsOn());

  stage.Tap("Sound");
  stage.Tap("Notifications");
  stage.Tap("NextLanguage");
  EXPECT_EQ(Current(), before) << "the first language follows the last one";
  stage.Tap("Close");
  stage.Pass(1);
  EXPECT_FALSE(IsOpen(SceneNameConstants::SettingsUI));
}

TEST_F(SettingsTest, EveryTextOfTheLobbyFollowsTheLanguage) {
  stage.ChangePlayer([](auto& player) { player.chestSlots = {{"1", player.id, "wooden", "LOCKED", DateTime()}}; });
  stage.GetService<GachaController>().InvalidateCache();
  const auto texts = [&] {
    std::vector<std::string> shown = stage.Texts();
    const std::string& seconds = Localization::Get("PawnTimeSeconds");
    std::erase_if(shown, [&](const std::string& text) { return text.ends_with(seconds); });  // countdowns
    return shown;
  };
  OpenSettings();
  stage.Tap("NextLanguage");
  stage.Pass(0.5);
  const auto followed = texts();
  OpenSettings();
  EXPECT_EQ(followed, texts());
}

TEST_F(SettingsTest, PrivacyAsksAgainOverTheSettings) {
  const auto answerWith = [&](const std::function<void()>& answer) {
    stage.Tap("Privacy");
    stage.PassUntilShown("Your privacy");
    stage.Pass(0.5);
    EXPECT_EQ(stage.Find("GdprPopup/Dim")->Alpha, 1) << "only the title screen stays undimmed";
    answer();
    stage.Pass(1);
    EXPECT_FALSE(IsOpen(SceneNameConstants::GdprPopup));
    EXPECT_TRUE(stage.Has("Settings"));
  };
  answerWith([&] { stage.PressBack(); });
  for (const std::string& event : stage.Events)
    EXPECT_FALSE(event.starts_with("kv_privacy_consent_changed")) << "also after a start-up without an answer";
  answerWith([&] { stage.Tap("Accept"); });
  answerWith([&] { stage.PressBack(); });
  EXPECT_TRUE(KvApp::PrivacyPolicy().HasConsented());
  answerWith([&] { stage.Tap("Decline"); });
  EXPECT_FALSE(KvApp::PrivacyPolicy().HasConsented());
  stage.PressBack();
  stage.Pass(1);
  EXPECT_FALSE(IsOpen(SceneNameConstants::SettingsUI));
  EXPECT_TRUE(IsOpen(SceneNameConstants::Lobby));
}

TEST_F(SettingsTest, SupportOpensAMailInTheLanguageOfItsFirstUse) {
  const auto& opened = System<PlatformInfo>().OpenedAddresses;
  Localization::SetCurrentLanguage("ja");
  System<PlatformInfo>().DeviceModel = "Phone + {1} & more";
  stage.Tap("Support");
  ASSERT_EQ(opened.size(), 1);
  EXPECT_FALSE(opened[0].contains('+'));
  const std::string start = "mailto:support@lotreign.example?subject=Support%20-%20Lotreign&body=";
  ASSERT_TRUE(opened[0].starts_with(start)) << opened[0];
  EXPECT_EQ(PercentDecode(opened[0].substr(start.size())),
            "何が起きたかお聞かせください：\n\n*\n以下の行は残してください。原因を調べるのに役立ちます。"
            "\n\n*User Info*\n\n-UserId: " +
                KvApp::Auth().GetGameUserId() +
                ";\n-Version: 1.0.0;\n-OS: Linux;\n-Device: Phone + {1} & more;\n-LoggedToFacebook: No;\n");

  Localization::SetCurrentLanguage("ru");
  stage.IsLoggedIntoFacebook = true;
  stage.Tap("Support");
  EXPECT_TRUE(PercentDecode(opened.back()).contains("何が起きたか"));
  EXPECT_TRUE(PercentDecode(opened.back()).contains("LoggedToFacebook: Yes"));
}

TEST(NextLanguage, GoesRound) {
  const std::vector<std::string> languages{"en", "ja", "ru"};
  EXPECT_EQ(NextLanguage(languages, "en", 1), "ja");
  EXPECT_EQ(NextLanguage(languages, "ru", 1), "en");
  EXPECT_EQ(NextLanguage(languages, "en", -1), "ru");
  EXPECT_EQ(NextLanguage(languages, "de", 1), "en");
  EXPECT_EQ(NextLanguage(languages, "de", -1), "ru");
  EXPECT_EQ(NextLanguage({"en"}, "en", -1), "en");
}

TEST(PrivacyButton, IsOnTheLoginScreenUnlessSwitchedOff) {
  Testing::GameStage stage;
  System<Scenes>().Register("Login", [](Object& root) { AddPrivacyButton(AddPanel(root).Sized(900, 200)); });
  stage.ExpectLog("EnabledPrivacyTermsOnSocialScreen is neither true nor false");
  for (const auto& [value, isShown] :
       {std::pair{"", false}, {" ", false}, {"False", false}, {"maybe", true}, {"\"true\"", true}, {" TRUE ", true}}) {
    stage.RemoteValues["EnabledPrivacyTermsOnSocialScreen"] = value;
    stage.Open("Login");
    EXPECT_EQ(stage.Find("Privacy") != nullptr, isShown) << value;
  }
  stage.Tap("Privacy");
  stage.PassUntilShown("Your privacy");
}

}  // namespace
}  // namespace Gavelon
