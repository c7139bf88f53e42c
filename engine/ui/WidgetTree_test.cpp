/*
 * Checks that drawing and taps agree on which scene or widget lies on top. The fixture registers
 * one scene per name, and each test opens some of them, changes the Order or LiftedTo of their
 * labels, and compares the result with a list of names from bottom to top. The labels overlap in
 * the middle of the screen, so a single tap there tells which one is topmost.
 */
#include "engine/ui/WidgetTree.h"

#include <gtest/gtest.h>

#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace Engine {
namespace {

using Names = std::vector<std::string>;

// Every scene is one label with the scene's name. All of them catch taps in the middle of the screen.
class LayersTest : public testing::Test {
 protected:
  LayersTest() {
    const std::pair<const char*, Layer> layers[] = {
        {"World", Layer::Screen}, {"Room", Layer::Panel},   {"Hud", Layer::Panel},    {"Offer", Layer::Popup},
        {"Guide", Layer::Guide},  {"Error", Layer::System}, {"Sheet", Layer::Device},
    };
    for (const auto& [name, layer] : layers) scenes.Register(name, Build, layer);
  }

  static void Build(Object& root) {
    AddText(root, root.Name, root.Name).At(Anchor::Center).Sized(600, 100).CatchesTaps = true;
  }
  void Open(const Names& names) {
    for (const std::string& name : names) scenes.LoadAdditive(name);
    stage.Pass(0.1);
  }
  Widget& WidgetOf(std::string_view scene) { return *scenes.FindRoot(scene)->GetInChildren<Widget>(); }
  static std::string Tapped() {
    const Widget* widget = TopmostAt(System<Display>().Size * 0.5f);
    return widget ? widget->GetObject().Name : "nothing";
  }

  // Expects this order, from bottom to top, of both drawing and taps. Closes the scenes as it checks them.
  void ExpectOrder(Names names) {
    EXPECT_EQ(stage.Texts(), names);
    // Taps reveal only the topmost scene, so each one is unloaded after its check to uncover the
    // next.
    for (; !names.empty(); names.pop_back()) {
      EXPECT_EQ(Tapped(), names.back());
      stage.Await(scenes.Unload(names.back()));
    }
  }

  Testing::Stage stage;
  Scenes& scenes = System<Scenes>();
};

TEST_F(LayersTest, ScenesLieByLayerAndThenByOpening) {
  stage.Open("Room");
  Open({"Sheet", "Error", "Offer", "Guide", "Hud", "World"});
  EXPECT_EQ(scenes.ActiveName(), "Room");
  ExpectOrder({"World", "Room", "Hud", "Offer", "Guide", "Error", "Sheet"});
}

TEST_F(LayersTest, AnOrderCountsOnlyWithinItsLayer) {
  Open({"World", "Room", "Hud", "Offer"});
  // The layer is compared first: 200 in Screen stays below everything in Panel, while 100 lifts
  // Room over Hud, which opened later but has order 0.
  WidgetOf("World").Order = 200;
  WidgetOf("Room").Order = 100;
  ExpectOrder({"World", "Hud", "Room", "Offer"});
}

TEST_F(LayersTest, ANegativeOrderLowersAWidgetWithinItsLayer) {
  Open({"World", "Room", "Hud"});
  WidgetOf("Hud").Order = -1;
  ExpectOrder({"World", "Hud", "Room"});
}

TEST_F(LayersTest, AChildHasItsParentsOrderUnlessItHasItsOwn) {
  Open({"World"});
  Widget& parent = WidgetOf("World");
  parent.Order = 1;
  Label& child = AddText(parent, "Child", "Child").Filling();
  child.CatchesTaps = true;
  EXPECT_EQ(Tapped(), "Child");
  // The child now has a lower order than its parent's 1, so it becomes a subtree of its own and is
  // drawn first.
  child.Order = 0;
  EXPECT_EQ(stage.Texts(), (Names{"Child", "World"}));
  EXPECT_EQ(Tapped(), "World");
  // CollectSubtrees stops at the transparent parent and never reaches the child, though the child
  // has its own order.
  parent.Alpha = 0;
  EXPECT_EQ(stage.Texts(), Names{}) << "it is still hidden with its parent";
  EXPECT_EQ(Tapped(), "nothing");
}

TEST_F(LayersTest, NoOrderRaisesAWidgetThroughALaterPopup) {
  scenes.Register("Question", Build, Layer::Popup);
  scenes.Register("Wait", Build, Layer::System);
  Open({"Hud", "Offer", "Question", "Wait", "Error"});
  WidgetOf("Offer").Order = WidgetOf("Wait").Order = 100;
  // Hud gets the highest popup number and so passes Question, the later popup. Offer, with order
  // 100, still lies below Question because its opening is compared first.
  WidgetOf("Hud").LiftedTo = Layer::Popup;
  ExpectOrder({"Offer", "Question", "Hud", "Wait", "Error"});
}

TEST_F(LayersTest, ALiftedWidgetLiesOverTheGuideAndBelowErrors) {
  Open({"World", "Offer", "Guide", "Error"});
  // The lifted label and the Guide scene have equal depth, so World is on top only because lifted
  // parts are inserted after the scene roots.
  WidgetOf("World").LiftedTo = Layer::Guide;
  WidgetOf("Error").LiftedTo = Layer::Guide;  // never lowers a widget
  ExpectOrder({"Offer", "Guide", "World", "Error"});
}

TEST_F(LayersTest, WhatLiesBelowARequestedPopupTakesNoTaps) {
  const struct {
    const char *open, *requested, *tapped;
  } cases[] = {
      {"World", "Hud", "World"},   {"World", "Offer", "nothing"}, {"Offer", "Offer", "nothing"},
      {"Error", "Offer", "Error"}, {"Guide", "Error", "nothing"}, {"Error", "Sheet", "nothing"},
  };
  // No time passes between the request and the tap, so the requested scene is not there yet: with
  // Hud requested, World is still tapped. A requested popup already stops taps in its own layer
  // and those below. Sheet stays open when another scene is opened, as the next test shows, so a
  // case added after it would be affected.
  for (const auto& [open, requested, tapped] : cases) {
    stage.Open(open);
    scenes.LoadAdditive(requested);
    EXPECT_EQ(Tapped(), tapped) << requested << " over " << open;
  }
}

TEST_F(LayersTest, ADeviceSheetKeepsAllTapsFromTheGame) {
  Open({"Sheet"});
  // Moves the label away from the tapped point. The tap then hits nothing of the sheet, yet World
  // must not receive it either.
  WidgetOf("Sheet").At(Anchor::Bottom);
  stage.Open("World");
  EXPECT_EQ(Tapped(), "nothing");
  stage.Await(scenes.Unload("Sheet"));
  EXPECT_EQ(Tapped(), "World");
}

}  // namespace
}  // namespace Engine
