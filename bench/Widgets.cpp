/*
 * Measures the work of widgets on two screens, a shop with a long recycling list and a page of
 * nested scroll views, by drawing them to a canvas that ignores everything. A frame here is the
 * runtime's update followed by DrawScenes. Each screen is built in a runtime of its own, so the
 * shop is gone before the scroll views are measured.
 */
#include "engine/ui/Widgets.h"

#include "bench/Report.h"
#include "engine/core/Runtime.h"
#include "engine/ui/WidgetTree.h"

using namespace Engine;

namespace {

// Draws nothing, so that only the widgets' work is measured.
class NoCanvas final : public Canvas {
 public:
  void DrawBox(const Rect&, const BoxStyle&) override {}
  void DrawPicture(const Rect&, const PictureStyle&) override {}
  void DrawText(const Rect&, const TextStyle&) override {}
  void DrawQuad(const std::array<Vector2, 4>&, Vector2, const PictureStyle&) override {}
  void Push(Vector2, Vector2, float, float) override {}
  void PushMask(const Rect&) override {}
  void Pop() override {}
};

const Template Item{"Item", [](Object& cell) {
                      Stack& card = AddCard(cell, "Card").Filling();
                      AddText(card, "Name", "A golden teapot");
                      AddButton(card, "Buy", "$ 1,250");
                    }};

// Rows of offers that scroll sideways, in a page that scrolls down.
void MeasureRestingScrollViews(Report& report) {
  Runtime runtime;
  ScrollView& page = AddScrollView(System<Scenes>().CreateObject("Store"), "Page");
  for (int i = 0; i < 30; ++i) {
    ScrollView& row = AddScrollView(page, "Row").Across(Anchor::Top, 360);
    row.Direction = Stack::Kind::Horizontal;
    for (int j = 0; j < 10; ++j) AddText(AddCard(row, "Card").Sized(300, 300), "Name", "A golden teapot");
  }
  // The page rests part of the way down its 30 rows of height 360, not at its very top.
  page.SetOffset(500);

  NoCanvas canvas;
  const auto frame = [&] {
    runtime.Frame(0.016);
    DrawScenes(canvas);
  };
  // Runs once untimed, so that the work a new screen needs in its first frame isn't measured.
  frame();
  // `frame` contains the same drawing as the baseline, so whatever the ratio has above 1 is the
  // cost of runtime.Frame on a resting screen.
  report.Compare("resting screen with 30 scroll views, against drawing it", 1.5, frame, [&] { DrawScenes(canvas); });
  report.AllocatesNothing("resting screen with 30 scroll views", frame);
}

void MeasureShop(Report& report) {
  Runtime runtime;
  Object& root = System<Scenes>().CreateObject("Shop");
  AddBackground(root);
  AddBalance(AddTopBar(root), "SoftCurrency", "coin");
  ScrollView& view = AddScrollView(root, "Offers");
  for (int i = 0; i < 60; ++i) AddCard(AddRow(view, "Row", 300), "Card");
  RecyclingList& list = AddList(root, "Items", Item, {320, 300}, 3);
  // Gives every index the same text, so that scrolling measures the moving and binding of cells
  // rather than new texts.
  list.BindCell = [](Object& cell, int index, Owner&) { cell.GetInChildren<Label>()->SetText("A golden teapot"); };
  list.SetCount(10'000);

  NoCanvas canvas;
  const auto frame = [&] {
    runtime.Frame(0.016);
    DrawScenes(canvas);
  };
  frame();
  report.Time("frame and drawing of a screen with 250 widgets", 50, frame);
  report.AllocatesNothing("frame and drawing of a screen where nothing changes", frame);
  report.Time("touch on that screen", 20, [] { TopmostAt({540, 960}); });

  float offset = 0;
  report.Time("frame in which a list of 10,000 items scrolls", 100, [&] {
    // Cells are 300 high, so at 40 a frame the list moves on by a cell's height every 7.5 frames.
    // The offset climbs to 900,040, since 900,000 itself still passes the test, and then starts
    // again from 0.
    list.SetOffset(offset = offset > 900'000 ? 0 : offset + 40);
    frame();
  });
}

}  // namespace

void MeasureWidgets(Report& report) {
  MeasureShop(report);
  MeasureRestingScrollViews(report);
}
