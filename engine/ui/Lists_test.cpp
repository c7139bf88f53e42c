#include <gtest/gtest.h>
#include <set>

#include "engine/core/Waits.h"
#include "engine/motion/Tween.h"
#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace Engine {
namespace {

class ListsTest : public ::testing::Test {
 protected:
  Testing::Stage stage;
  Object& root = System<Scenes>().CreateObject("root");
};

TEST_F(ListsTest, ARecyclingListBindsOnlyWhatIsSeen) {
  const Template item{"Item", [](Object& cell) { AddText(cell, "Text", ""); }};
  RecyclingList& list = AddList(root, "List", item, {300, 100}, 2).At(Anchor::Center).Sized(700, 400);
  list.Spacing = 0;
  list.Padding = 0;
  std::vector<int> bound;
  list.BindCell = [&](Object& cell, int index, Owner&) {
    bound.push_back(index);
    cell.GetInChildren<Label>()->SetText("Lot " + std::to_string(index));
  };
  list.SetCount(1000);
  stage.Pass(0.01);
  EXPECT_EQ(bound, (std::vector{0, 1, 2, 3, 4, 5, 6, 7}));
  EXPECT_EQ(stage.Texts().size(), 8u);

  bound.clear();
  stage.Pass(0.1);
  EXPECT_TRUE(bound.empty());
  list.SetOffset(150);
  stage.Pass(0.1);
  EXPECT_EQ(bound, (std::vector{8, 9, 10, 11}));
  EXPECT_TRUE(stage.Has("Lot 11"));
  EXPECT_FALSE(stage.Has("Lot 1 "));
  EXPECT_LE(root.GetInChildren<RecyclingList>()->GetObject().Children().size(), 10u) << "cells are used again";

  list.SetOffset(1e9f);
  stage.Pass(0.1);
  EXPECT_TRUE(stage.Has("Lot 999"));
  list.SetCount(3);
  EXPECT_EQ(list.Offset(), 0);
  stage.Pass(0.01);
  EXPECT_EQ(stage.Texts(), (std::vector<std::string>{"Lot 0", "Lot 1", "Lot 2"}));
}

Task<> CountFrames(Ref<Owner> binding, std::set<int>* running, int index) {
  for (;; running->insert(index)) co_await NextFrame();
}

TEST_F(ListsTest, WhatACellStartedForAnItemEndsWithItsBinding) {
  const Template item{"Item", [](Object& cell) { AddButton(cell, "Sell", "Sell").Filling(); }};
  RecyclingList& list = AddList(root, "List", item, {300, 100}).At(Anchor::Center).Sized(700, 200);
  list.Spacing = list.Padding = 0;
  Event<> priceChanged;
  std::set<int> listening, waiting, tweening;
  std::vector<int> sold;
  list.BindCell = [&](Object& cell, int index, Owner& binding) {
    priceChanged.Listen(binding, [&, index] { listening.insert(index); });
    CountFrames(binding, &waiting, index);
    TweenValue(binding, 0.f, 1.f, 100, [&, index](float) { tweening.insert(index); });
    cell.GetInChildren<Button>()->Clicked.Listen(binding, [&, index] {
      list.SetCount(list.Count() - 1);  // ends the binding of this very listener
      sold.push_back(index);
    });
  };
  const auto expectRunning = [&](const std::set<int>& items) {
    stage.Pass(0.01);
    listening = waiting = tweening = {};
    priceChanged();
    stage.Pass(0.1);
    EXPECT_EQ(listening, items);
    EXPECT_EQ(waiting, items);
    EXPECT_EQ(tweening, items);
  };
  list.SetCount(100);
  expectRunning({0, 1});
  list.SetOffset(550);
  expectRunning({5, 6, 7});
  list.SetOffset(600);
  expectRunning({6, 7});  // the third cell is hidden, not bound again
  stage.Tap("Item 6/Sell");
  stage.Tap("Item 7/Sell");
  EXPECT_EQ(sold, (std::vector{6, 7}));
  list.GetObject().Destroy();
  expectRunning({});
}

// Counts how often its children are laid out.
struct CountingWidget : Widget {
  int layouts = 0;
  void Arrange(const Rect& bounds) override {
    ++layouts;
    Widget::Arrange(bounds);
  }
};

TEST_F(ListsTest, ASceneIsLaidOutOnceAFrameWhetherOrNotItIsDrawn) {
  ScrollView& page = AddScrollView(root, "Page");
  auto& offer = AddWidget<CountingWidget>(AddScrollView(page, "First").Across(Anchor::Top, 300), "Offer");
  AddWidget<Widget>(offer, "Picture");
  for (int i = 0; i < 30; ++i) AddButton(AddScrollView(page, "Row").Across(Anchor::Top, 300), "Buy", "Buy");
  page.SetOffset(100);
  for (const bool isDrawn : {true, false}) {
    const auto frame = [&] {
      stage.Pass(0.01);
      if (isDrawn) stage.Texts();
      stage.Find("Buy")->ScreenBounds();
    };
    frame();
    offer.layouts = 0;
    for (int i = 0; i < 10; ++i) frame();
    EXPECT_EQ(offer.layouts, 10) << isDrawn;
  }
}

TEST_F(ListsTest, AWidgetThatLeavesItsScrollViewIsDrawnAgain) {
  ScrollView& view = AddScrollView(root, "View").At(Anchor::Center).Sized(600, 100);
  AddWidget<Widget>(view, "Above").Sized(600, 300);
  Label& reward = AddText(view, "Reward", "500 coins");
  stage.Pass(0.1);
  EXPECT_FALSE(stage.Has("500 coins"));
  reward.GetObject().SetParent(root);
  EXPECT_TRUE(stage.Has("500 coins"));
}

TEST_F(ListsTest, ANewSceneHasItsCellsBeforeItIsFirstDrawn) {
  const Template item{"Item", [](Object& cell) { AddText(cell, "Text", "A teapot"); }};
  System<Scenes>().Register("Stock", [&](Object& scene) {
    RecyclingList& list = AddList(scene, "List", item, {300, 100});
    list.BindCell = [](Object&, int, Owner&) {};
    list.SetCount(2);
  });
  System<Scenes>().Load("Stock");
  stage.PassUntil([&] { return stage.Find("List"); });
  EXPECT_EQ(stage.Texts().size(), 2u);
}

TEST_F(ListsTest, AListFollowsItsContentWhateverMakesItShorter) {
  const Template item{"Item", [](Object& cell) { AddText(cell, "Text", ""); }};
  RecyclingList& list = AddList(root, "List", item, {300, 100}).At(Anchor::Center).Sized(700, 400);
  int sold = 10;
  list.BindCell = [&](Object&, int index, Owner&) {
    EXPECT_LT(index, sold);
    if (std::exchange(sold, 2) > 2) list.SetCount(2);  // a cell finds that its item is gone
  };
  list.SetCount(sold);
  stage.Pass(0.1);
  list.GetObject().DestroyChildren();
  stage.Pass(0.1);
  list.SetCount(2);
  stage.Pass(0.01);
  EXPECT_EQ(stage.Texts().size(), 0u);
  EXPECT_TRUE(list.CellAt(1));

  ScrollView& view = AddScrollView(root, "View").At(Anchor::Center).Sized(600, 500);
  for (int i = 0; i < 10; ++i) AddButton(view, "Button " + std::to_string(i), "Buy");
  view.SetOffset(1e9f);
  EXPECT_GT(view.Offset(), 500);
  for (int i = 2; i < 10; ++i) view.GetObject().FindChild("Button " + std::to_string(i))->Destroy();
  stage.Pass(0.1);
  EXPECT_EQ(view.Offset(), 0);
}

TEST_F(ListsTest, AListInAListKnowsWhatIsSeen) {
  ScrollView& outer = AddScrollView(root, "Outer").At(Anchor::Center).Sized(600, 500);
  ScrollView& inner = AddScrollView(outer, "Inner").Across(Anchor::Top, 400);
  inner.Direction = Stack::Kind::Horizontal;
  std::string events;
  for (int i = 0; i < 4; ++i) {
    Widget& page = AddWidget<Widget>(inner, "Page").Sized(600, 400);
    page.CullChanged.Listen(page,
                            [&events, i](bool isCulled) { events += std::to_string(i) + (isCulled ? "- " : "+ "); });
  }
  AddWidget<Widget>(outer, "Rest").Sized(600, 2000);
  stage.Pass(0.1);
  EXPECT_EQ(std::exchange(events, {}), "1- 2- 3- ");
  outer.SetOffset(1000);
  stage.Pass(0.1);
  EXPECT_EQ(events, "0- ");
}

TEST_F(ListsTest, APlayerDragsAListAndTapsWhatComesIntoSight) {
  ScrollView& view = AddScrollView(root, "View").At(Anchor::Center).Sized(600, 500);
  int tapped = 0;
  Ref<Button> last;
  for (int i = 0; i < 10; ++i) {
    last = AddButton(view, "Button " + std::to_string(i), "Buy");
    last->Clicked.Listen(view, [&] { ++tapped; });
  }
  std::vector<bool> culled;
  last->CullChanged.Listen(view, [&](bool isCulled) { culled.push_back(isCulled); });
  stage.Pass(0.1);

  stage.Drag("View", {0, 200});
  EXPECT_GT(view.Offset(), 190);
  EXPECT_EQ(tapped, 0) << "the drag began on a button";
  const float offset = view.Offset();
  stage.Pass(2);
  EXPECT_GT(view.Offset(), offset) << "it runs on when the finger has left";
  stage.Tap("Button 9");
  EXPECT_EQ(tapped, 1);
  EXPECT_EQ(culled, (std::vector{true, false}));
  System<Input>().Wheel({540, 960}, 100);
  EXPECT_EQ(view.Offset(), 0);
}

TEST_F(ListsTest, ASnappingListComesToRestOnAPage) {
  SnapList& pages = AddPages(root, "Pages").At(Anchor::Center).Sized(500, 500);
  for (int i = 0; i < 4; ++i) AddText(pages, "Page", "Page " + std::to_string(i));
  std::vector<int> snapped;
  pages.Snapped.Listen(pages, [&](int page) { snapped.push_back(page); });

  pages.GoToPage(2);
  stage.Pass(0.25);
  EXPECT_GT(pages.Offset(), 800) << "fast at first";
  EXPECT_TRUE(snapped.empty());
  stage.Pass(0.3);
  EXPECT_EQ(pages.Offset(), 1000);
  pages.GoToPage(0, false);
  EXPECT_EQ(pages.Offset(), 0);
  stage.Drag("Pages", {-150, 0});
  stage.Pass(1);
  stage.Drag("Pages", {-40, 0});
  stage.Pass(1);
  EXPECT_EQ(snapped, (std::vector{2, 0, 1, 1}));
}

TEST(SnapList, NarrowPagesRestInTheMiddleFromTheFirstToTheLast) {
  Testing::Stage stage;
  SnapList& pages = AddPages(System<Scenes>().ActiveRoot(), "Pages").At(Anchor::Center).Sized(1000, 500);
  pages.PageWidth = 600;
  for (const char* name : {"A", "B", "C"}) AddWidget<Button>(pages, name);
  const auto leftEdge = [&](const char* page) { return stage.Find(page)->Bounds().x - pages.Bounds().x; };
  EXPECT_EQ(leftEdge("A"), 200);
  EXPECT_EQ(leftEdge("B"), 800);

  stage.Drag("Pages", {-100, 0});  // enough for a page of 600, not for one of 1000
  stage.Pass(1);
  EXPECT_EQ(leftEdge("B"), 200);
  stage.Tap("C");
  EXPECT_EQ(leftEdge("C"), 200);
  EXPECT_EQ(pages.Offset(), pages.MaxOffset());
}

}  // namespace
}  // namespace Engine
