#include "framework/services/localization/Localize.h"

#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

using Texts = std::vector<std::string>;

class LocalizeTest : public testing::Test {
 protected:
  LocalizeTest() {
    Localization::AddLocalizationStrings({
        {"en", {{"Title", "Leave?"}, {"Price", "{0} for {1}"}, {"Ok", "OK"}, {"Name", "Your name"}, {"Flag", "star"}}},
        {"ja", {{"Title", "退出？"}, {"Price", "{1}：{0}"}, {"Ok", "はい"}, {"Name", "名前"}, {"Flag", "bell"}}},
    });
    Localization::Init();
  }

  Testing::Stage stage;
  Object& root = System<Scenes>().ActiveRoot();
};

TEST_F(LocalizeTest, AScreenFollowsTheLanguageAtOnce) {
  System<Scenes>().Register("Popup", [](Object& scene) {
    auto& panel = AddPopup(scene, Localized("Title"));
    AddText(panel, "Price", Localized("Price", 250, "a vase"));
    AddText(panel, "Fixed", "Sotheby");
    Localize(AddTextInput(panel, "Input", ""), "Name");
    AddButton(panel, "Ok", Localized("Ok"));
    AddText(panel, "Hidden", Localized("Ok")).GetObject().SetActive(false);
  });
  stage.Open("Popup");
  stage.Pass(1);
  EXPECT_EQ(stage.Texts(), (Texts{"Leave?", "250 for a vase", "Sotheby", "Your name", "OK"}));

  Localization::SetCurrentLanguage("ja");
  stage.Find("Panel")->GetObject().FindChild("Hidden")->SetActive(true);
  EXPECT_EQ(stage.Texts(), (Texts{"退出？", "a vase：250", "Sotheby", "名前", "はい", "はい"}));

  Localize(stage.Get<Label>("Price"), "Price", 300, "a lamp");
  stage.Get<Label>("Hidden").SetText("mine");
  Localization::SetCurrentLanguage("en");
  EXPECT_EQ(stage.Texts(), (Texts{"Leave?", "300 for a lamp", "Sotheby", "Your name", "OK", "mine"}));
}

TEST_F(LocalizeTest, AComponentKeepsItsValuesUntilTheyAreCleared) {
  auto& label = AddText(root, "Label", "as built");
  auto& localize = label.GetObject().Add<TextLocalize>();
  EXPECT_EQ(label.Text(), "as built");
  localize.SetKey("Price");
  EXPECT_EQ(label.Text(), "{0} for {1}");
  localize.InsertValue("3");
  localize.InsertValue("tea");
  EXPECT_EQ(label.Text(), "3 for tea");
  localize.SetKey("Price");
  EXPECT_EQ(label.Text(), "{0} for {1}");
  Localization::SetCurrentLanguage("ja");
  EXPECT_EQ(label.Text(), "tea：3");
  localize.ClearValues();
  EXPECT_EQ(label.Text(), "{1}：{0}");
}

TEST_F(LocalizeTest, APictureOfAnOlderLanguageNeverWins) {
  auto& assets = System<Assets>();
  auto& image = Localize(AddImage(root, "Flag"), "Flag");
  stage.Pass(0.1);
  ASSERT_TRUE(image.Style.picture);
  EXPECT_EQ(image.Style.picture->Key, "star");

  assets.LoadTime = 2;
  Localization::SetCurrentLanguage("ja");
  stage.Pass(1);
  assets.LoadTime = 0.5;
  Localization::SetCurrentLanguage("en");
  stage.Pass(5);
  EXPECT_EQ(image.Style.picture->Key, "star");

  assets.Missing.insert("bell");
  Localization::SetCurrentLanguage("ja");
  stage.Pass(1);
  EXPECT_EQ(image.Style.picture->Key, "star") << "there is no other picture";

  Localize(image, "Title");
  stage.Pass(1);
  EXPECT_EQ(image.Style.picture->Key, "star") << "a key without a picture doesn't bring the placeholder";
}

}  // namespace
}  // namespace KvKit
