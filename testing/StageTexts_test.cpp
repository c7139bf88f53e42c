#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "framework/services/localization/Localize.h"
#include "testing/Stage.h"

namespace Testing {
namespace {

using namespace Engine;
using KvKit::Localization;

struct StageTexts : testing::Test {
  Stage stage;
  Object& root = System<Scenes>().CreateObject("Screen");
};

Box& AddBox(WidgetParent parent, Color color = {}) {
  Box& box = AddWidget<Box>(parent, "Box").Sized(400, 200);
  box.Style = {.top = color, .bottom = color};
  return box;
}

TEST_F(StageTexts, HasSeesOnlyWhatThePlayerSees) {
  // A text in a label of the screen's width, in the middle of a group that fills the screen.
  const struct {
    const char* name;
    bool isSeen;
    void (*change)(Widget& group, Label& label);
  } cases[] = {
      {"plain", true, [](Widget&, Label&) {}},
      {"off screen", false, [](Widget&, Label& label) { label.GetObject().Position.x = 700; }},
      {"half on screen", true, [](Widget&, Label& label) { label.GetObject().Position.x = 540; }},
      {"turned off screen", false,
       [](Widget& g, Label& l) { g.GetObject().Rotation = 90, l.GetObject().Position.y = 800; }},
      {"scaled to nothing", false, [](Widget& group, Label&) { group.GetObject().Scale = {0, 0, 1}; }},
      {"clipped", false,
       [](Widget& g, Label& l) { g.Filling(400).ClipsChildren = true, l.GetObject().Position.y = 700; }},
      {"transparent colour", false, [](Widget&, Label& label) { label.Style.color.a = 0; }},
      {"faded out", false, [](Widget& group, Label& label) { group.Alpha = label.Alpha = 0.1f; }},
      {"behind a panel", false, [](Widget& group, Label&) { AddBox(group); }},
      {"behind a background", false, [](Widget& group, Label&) { AddBackground(group); }},
      {"behind a grown box", false, [](Widget& g, Label&) { AddBox(g).Sized(20, 20).GetObject().Scale = {20, 20, 1}; }},
      {"half behind a panel", true, [](Widget& group, Label&) { AddBox(group).GetObject().Position.x = 200; }},
      {"behind a fading panel", true, [](Widget& group, Label&) { AddBox(group).Alpha = 0.5f; }},
      {"dimmed", true, [](Widget& group, Label&) { AddBox(group, Theme::Dim); }},
      {"behind a picture's clear corner", true,
       [](Widget& g, Label&) { AddImage(g, "Coin", "coin").Sized(2000, 2000).GetObject().Position = {900, 900, 0}; }},
      {"behind what a mask hides", true,
       [](Widget& group, Label&) {
         Widget& window = AddWidget<Widget>(group, "Window").At(Anchor::Center, {0, 500});
         window.ClipsChildren = true;
         AddBox(window).Sized(2000, 2000);
       }},
  };
  for (const auto& [name, isSeen, change] : cases) {
    Widget& group = AddWidget<Widget>(root, "Group").Filling();
    change(group, AddText(group, "Text", "You won").Across(Anchor::Center, 60));
    EXPECT_EQ(stage.Has("You won"), isSeen) << name;
    group.GetObject().SetActive(false);
  }
}

TEST_F(StageTexts, ALabelIsReadByItsNameOrByThatOfWhatHoldsIt) {
  Stack& column = AddColumn(root, "Column");
  AddBalance(column, "Coins", "coin").SetText("<b>120</b>");
  Label& gems = AddBalance(column, "Gems", "gem");
  gems.SetText("120");
  EXPECT_EQ(stage.TextOf("Coins"), "120");
  EXPECT_EQ(stage.TextOf("Gems/Amount"), "120");
  gems.Alpha = 0;
  EXPECT_NONFATAL_FAILURE(stage.TextOf("Gems"), "\"Gems\" can't be seen");
  EXPECT_THROW(stage.TextOf("Coins/Icon"), std::runtime_error);
}

TEST_F(StageTexts, ATapAtAPointReachesWhatIsThere) {
  Slider& slider = AddSlider(root, "Volume").At(Anchor::LowerLeft, {100, 300}).Sized(800, 60);
  stage.TapAt({899, 330});
  EXPECT_EQ(slider.Value(), 1);
  stage.TapAt({101, 900});
  EXPECT_EQ(slider.Value(), 1);
  EXPECT_NONFATAL_FAILURE(stage.TapAt({101, -5}), "outside the screen");
}

TEST_F(StageTexts, OurTextsMustFitButThoseOfPlayersNeedNot) {
  const std::string tooLong = "Nobody reads the small print, but everybody signs it, and then it is too late";
  Label& label = AddText(root, "Name", tooLong).At(Anchor::Center).Sized(200, 50);
  label.Style.hasTags = false;
  stage.Pass(0.1);
  label.Style.hasTags = true;
  EXPECT_NONFATAL_FAILURE(stage.Pass(0.1), "doesn't fit \"/Screen/Name\" (200 x 50)");
  label.SetText(tooLong + "!");
  EXPECT_NONFATAL_FAILURE(stage.Has("Nobody"), "doesn't fit");

  AddTextInput(root, "Input", "Name").At(Anchor::Top).Sized(300, 100).SetText(tooLong);
  stage.Pass(0.1);
  stage.Get<TextInput>("Input").PlaceholderStyle.text = tooLong;
  EXPECT_NONFATAL_FAILURE(stage.Pass(0.1), "doesn't fit \"/Screen/Input\"");
}

TEST_F(StageTexts, ALocalizedTextMustFitInEveryLanguage) {
  Localization::Init();
  Localization::AddLocalizationStrings({{"en", {{"Lots", "{0} lots"}}},
                                        {"ja", {{"Lots", "{0}件"}}},
                                        {"ru", {{"Lots", "Всего на этом складе осталось непроданных лотов: {0}"}}}});
  const Label& paragraph = AddParagraph(root, "Grows", KvKit::Localized("Lots", 5)).At(Anchor::Top).Sized(200, 0);
  stage.Pass(0.1);
  AddText(root, "Fixed", KvKit::Localized("Lots", 5)).At(Anchor::Center).Sized(200, 50);
  EXPECT_NONFATAL_FAILURE(stage.Pass(0.1), "\"Lots\" in ru doesn't fit \"/Screen/Fixed\"");
  EXPECT_EQ(stage.TextOf("Fixed"), "5 lots");
  EXPECT_EQ(paragraph.Height(), 52);
}

}  // namespace
}  // namespace Testing
