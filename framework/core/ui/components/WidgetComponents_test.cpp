/*
 * Runs the widget components on a simulated stage and checks what a player would see and be able
 * to tap. The tests build widgets under one root, let time pass so that Started and Update run,
 * and then read styles, sizes and hit tests. Fields such as defaulValue have to be set before the
 * first pass, because Started reads them.
 */
#include "framework/core/ui/components/WidgetComponents.h"

#include <gtest/gtest.h>

#include "engine/assets/Assets.h"
#include "engine/ui/WidgetTree.h"
#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace KvKit {
namespace {

using enum KvToggleButton::TransitionKind;

class WidgetComponentsTest : public testing::Test {
 protected:
  KvToggleButton& AddToggle(KvToggleButton::TransitionKind transition) {
    auto& toggle = AddWidget<KvToggleButton>(root, "Toggle");
    toggle.TargetImage = AddImage(toggle, "Icon", "sound");
    toggle.Transition = transition;
    toggle.Colors = {.Normal = Theme::Cream, .Pressed = Theme::Gold};
    toggle.PressedSprite = System<Assets>().ReadPicture("mute");
    return toggle;
  }

  Testing::Stage stage;
  Object& root = System<Scenes>().CreateObject("Root");
};

TEST_F(WidgetComponentsTest, AToggleButtonLooksPressedWhileItIsOn) {
  const struct {
    KvToggleButton::TransitionKind transition;
    bool startsOn;
    Color tint, tintAfterTap;
    // ColorTint leaves the picture alone and SpriteSwap leaves the tint alone, so each row also
    // checks the part that must not change.
    const char *picture, *pictureAfterTap;
  } cases[] = {{ColorTint, true, Theme::Gold, Theme::Cream, "sound", "sound"},
               {ColorTint, false, Theme::Cream, Theme::Gold, "sound", "sound"},
               {SpriteSwap, true, {}, {}, "mute", "sound"}};
  for (const auto& [transition, startsOn, tint, tintAfterTap, picture, pictureAfterTap] : cases) {
    KvToggleButton& toggle = AddToggle(transition);
    toggle.defaulValue = startsOn;
    stage.Pass(0.01);
    // This is a reference to the live style, so the checks after the tap see the new values.
    const PictureStyle& shown = toggle.TargetImage->Style;
    EXPECT_EQ(shown.tint, tint);
    EXPECT_EQ(shown.picture->Key, picture);
    stage.Tap("Toggle");
    EXPECT_EQ(shown.tint, tintAfterTap);
    EXPECT_EQ(shown.picture->Key, pictureAfterTap);
  }
}

TEST_F(WidgetComponentsTest, OtherTransitionsFailAtTheStartAndAtEachChange) {
  for (const auto transition : {None, Animation}) {
    // One error comes from Started and one from the change that the tap causes.
    for (int i = 0; i < 2; ++i) stage.ExpectLog("is not implemented");
    const KvToggleButton& toggle = AddToggle(transition);
    stage.Pass(0.01);
    stage.Tap("Toggle");
    EXPECT_EQ(toggle.TargetImage->Style.picture->Key, "sound");
  }
}

TEST_F(WidgetComponentsTest, AHiddenGroupIsNeitherSeenNorTapped) {
  Stack& panel = AddPanel(root).Sized(600, 400);
  const Button& button = AddButton(panel, "Buy", "Buy");
  auto& group = panel.GetObject().Add<EnableCanvasGroup>();
  for (const bool isShown : {false, true}) {
    group.SetRenderer(isShown);
    EXPECT_EQ(stage.Has("Buy"), isShown);
    EXPECT_EQ(button.IsInteractable(), isShown);
    // SetRenderer has set Alpha to 0 for the hidden group. Raising it again makes the hit test
    // depend on the input flags and not on transparency.
    panel.Alpha = 1;
    EXPECT_EQ(TopmostAt(button.ScreenBounds().Center()) == &button, isShown);
  }
}

TEST_F(WidgetComponentsTest, AMenuIsAsHighAsItsCellsWithoutTheirSpacing) {
  ScrollView& view = AddScrollView(root, "View").Across(Anchor::Top, 300);
  view.Padding = 0;
  Stack& menu = AddGrid(view, "Menu", {1000, 120});
  menu.GetObject().Add<KvGenericScrollableMenu>();
  for (int i = 0; i < 5; ++i) AddCard(menu, "Row");
  stage.Pass(0.01);
  EXPECT_EQ(menu.Size, (Vector2{0, 600}));

  AddCard(menu, "Row");
  stage.Pass(0.01);
  // Six rows of 120 make 720. The view shows 300 of them, and its padding is 0, so 420 are left to
  // scroll.
  EXPECT_EQ(view.MaxOffset(), 720 - 300);
  menu.GetObject().DestroyChildren();
  stage.Pass(0.05);
  EXPECT_EQ(menu.Height(), 0);
}

}  // namespace
}  // namespace KvKit
