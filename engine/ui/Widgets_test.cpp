/*
 * Builds small widget trees on a simulated stage and checks where widgets land, what a finger
 * reaches, what is drawn in which order and how controls answer. The tests hang their widgets
 * under a shared root, then let time pass, tap through the stage or send raw presses to Input, and
 * compare bounds, texts or recorded events. Coordinates start at the lower left, and the middle of
 * the screen is 540, 960. Expected tap failures are caught with EXPECT_NONFATAL_FAILURE, which
 * also checks a part of the message.
 */
#include "engine/ui/Widgets.h"

#include <cmath>
#include <fmt/format.h>
#include <gtest/gtest-spi.h>
#include <gtest/gtest.h>

#include "engine/core/Waits.h"
#include "engine/motion/Animator.h"
#include "engine/ui/WidgetTree.h"
#include "testing/Memory.h"
#include "testing/Stage.h"

namespace Engine {
namespace {

using ::testing::Test;

// Whole floats lose their decimal point and six significant digits are kept, so 250.0f reads "250"
// and tiny rounding errors don't fail a comparison.
std::string Text(const Rect& place) {
  return fmt::format("{:g} {:g} {:g} {:g}", place.x, place.y, place.width, place.height);
}

class WidgetsTest : public Test {
 protected:
  // Declared before root because members are initialised in this order: the stage is there by the
  // time Scenes creates the object.
  Testing::Stage stage;
  Object& root = System<Scenes>().CreateObject("root");
};

TEST_F(WidgetsTest, WidgetsStandWhereTheirAnchorsAndPivotsHoldThem) {
  Object& parent = AddWidget<Widget>(root, "parent").At(Anchor::LowerLeft, {100, 200}).Sized(400, 600).GetObject();
  struct Case {
    const char* name;
    std::function<void(Widget&)> place;
    const char* expected;
  };
  // The parent spans 100 to 500 across and 200 to 800 up. At puts the matching corner of the
  // widget on the anchor: for the upper right, that corner lands on 490, 780, so the lower left is
  // 390, 730. The last case sets the anchors by hand: a quarter and three quarters of 400 give x
  // from 200 to 400, and the height of 30 is centred on the lower edge, from 185 to 215.
  for (const auto& [name, place, expected] : std::initializer_list<Case>{
           {"center", [](Widget& w) { w.At(Anchor::Center).Sized(100, 50); }, "250 475 100 50"},
           {"upper right", [](Widget& w) { w.At(Anchor::UpperRight, {-10, -20}).Sized(100, 50); }, "390 730 100 50"},
           {"filling", [](Widget& w) { w.Filling(10); }, "110 210 380 580"},
           {"across the top", [](Widget& w) { w.Across(Anchor::Top, 80, 5); }, "105 720 390 80"},
           {"pivot", [](Widget& w) { w.At(Anchor::Center).Sized(100, 50).Pivot = {0, 0}; }, "300 500 100 50"},
           {"own anchors", [](Widget& w) { w.AnchorMin = {0.25f, 0}, w.AnchorMax = {0.75f, 0}, w.Size = {0, 30}; },
            "200 185 200 30"},
       }) {
    Widget& widget = AddWidget<Widget>(parent, name);
    place(widget);
    EXPECT_EQ(Text(widget.Bounds()), expected) << name;
  }
}

TEST_F(WidgetsTest, StacksLineUpWhatTheyHold) {
  Stack& column = AddWidget<Stack>(root, "column").At(Anchor::LowerLeft).Sized(300, 0);
  column.Padding = 10;
  column.Spacing = 5;
  column.FitsContent = true;
  Widget& first = AddWidget<Widget>(column, "first").Sized(100, 40);
  Widget& hidden = AddWidget<Widget>(column, "hidden").Sized(100, 999);
  Stack& row = AddRow(column, "row", 60);
  row.Spacing = 10;
  Widget& left = AddWidget<Widget>(row, "left").Sized(50, 60);
  Widget& rest = AddWidget<Widget>(row, "rest").Across(Anchor::Top, 30);
  Widget& badge = AddWidget<Widget>(column, "badge").At(Anchor::UpperRight).Sized(20, 20);
  badge.IgnoresLayout = true;
  hidden.GetObject().SetActive(false);

  // Padding 10, first 40, spacing 5, row 60 and padding 10 make 125. The inactive child and the
  // badge take no room, not even a spacing.
  EXPECT_EQ(Text(column.Bounds()), "0 0 300 125");
  EXPECT_EQ(Text(first.Bounds()), "100 75 100 40");
  EXPECT_EQ(Text(left.Bounds()), "10 10 50 60");
  // The row is 280 wide inside the padding. After left (50) and the spacing (10), a child that
  // stretches gets the remaining 220, and its height of 30 is centred in the row's 60 despite its
  // anchor at the top.
  EXPECT_EQ(Text(rest.Bounds()), "70 25 220 30");
  EXPECT_EQ(Text(badge.Bounds()), "280 105 20 20");

  Stack& grid = AddGrid(root, "grid", {100, 50}, 10).At(Anchor::LowerLeft).Sized(330, 0);
  for (int i = 0; i < 4; ++i) AddWidget<Widget>(grid, "cell " + std::to_string(i));
  // Three cells and two spacings take 320 of 330, so the fourth cell wraps and the height is 50 +
  // 10 + 50. The block of columns is centred, which leaves 5 on the left; the short last row
  // starts at that same edge.
  EXPECT_EQ(Text(grid.Bounds()), "0 0 330 110");
  EXPECT_EQ(Text(stage.Find("cell 3")->Bounds()), "5 0 100 50");
}

TEST_F(WidgetsTest, BoundsAreUpToDateRightAfterAnyChange) {
  Stack& column = AddColumn(root, "column", 0).At(Anchor::LowerLeft).Sized(200, 0);
  Widget& card = AddWidget<Widget>(column, "card").Sized(200, 100);
  // The object between card and icon has no widget, so the icon is anchored to the card's bounds
  // as if it weren't there.
  Widget& icon = AddWidget<Widget>(card.GetObject().AddChild("no widget"), "icon").At(Anchor::UpperRight).Sized(20, 20);
  EXPECT_EQ(Text(icon.Bounds()), "180 80 20 20");
  stage.Pass(0.1);
  AddWidget<Widget>(AddColumn(column, "more"), "cousin").Sized(200, 50);
  // The new column is 50 high, which lifts the card from 0 to 50 and the icon from 80 to 130,
  // without a frame passing in between.
  EXPECT_EQ(Text(icon.Bounds()), "180 130 20 20");

  card.GetObject().Scale = {2, 2, 1};
  column.GetObject().Position.x = 100;
  // Position moves the bounds but Scale doesn't change them. The card now spans 100 to 300 across
  // with its centre at 200, 100, so the point is 200 + (400 - 200) / 2 and 100 + (200 - 100) / 2.
  EXPECT_EQ(icon.FromScreen({400, 200}), (Vector2{300, 150}));
  column.GetObject().Position.x = 300;
  icon.SetScreenPosition({500, 500});
  EXPECT_EQ(icon.ScreenPosition(), (Vector2{500, 500}));

  Widget& hidden = AddWidget<Widget>(column, "hidden").Sized(80, 60);
  hidden.GetObject().SetActive(false);
  // Layout also works below an inactive object: 80 less 10 on both sides.
  EXPECT_EQ(AddWidget<Widget>(hidden, "inside").Filling(10).Width(), 60);
}

TEST_F(WidgetsTest, AWidgetCanBePlacedOnTheScreenInsideATurnedParent) {
  Widget& turned = AddWidget<Widget>(root, "turned").At(Anchor::Center, {100, 0}).Sized(200, 200);
  turned.GetObject().Rotation = 90;
  turned.GetObject().Scale = {2, 2, 1};
  Widget& flying = AddWidget<Widget>(turned, "flying").At(Anchor::Center, {30, 10}).Sized(20, 40);
  const auto rounded = [&] {
    return Vector2{std::round(flying.ScreenPosition().x), std::round(flying.ScreenPosition().y)};
  };
  // The parent's centre is 640, 960. A quarter turn takes the offset 30, 10 to -10, 30, and the
  // scale doubles it to -20, 60.
  EXPECT_EQ(rounded(), (Vector2{620, 1020}));
  EXPECT_NEAR(flying.ScreenBounds().width, 80, 0.1) << "it lies on its side, twice as large";
  flying.SetScreenPosition({300, 700});
  EXPECT_EQ(rounded(), (Vector2{300, 700}));
}

TEST_F(WidgetsTest, AFingerTouchesWhatIsSeenOnTop) {
  auto box = [&](WidgetParent parent, const char* name) -> Box& {
    Box& made = AddWidget<Box>(parent, name).At(Anchor::Center).Sized(200, 200);
    made.CatchesTaps = true;
    return made;
  };
  const Vector2 middle{540, 960};
  auto topmost = [&](Vector2 point) {
    const Widget* widget = TopmostAt(point);
    return widget ? widget->GetObject().Name : "nothing";
  };
  Box& lower = box(root, "lower");
  Widget& window = AddWidget<Widget>(root, "window").At(Anchor::Center, {150, 0}).Sized(200, 200);
  window.ClipsChildren = true;
  // The box would span 440 to 640, but its window starts at 590. Only the strip from 590 to 640
  // can be seen and touched, hence the probe at 635.
  box(window, "masked").GetObject().Position.x = -150;

  EXPECT_EQ(topmost(middle), "lower") << "what a mask hides can't be touched";
  EXPECT_EQ(topmost({635, 960}), "masked");
  EXPECT_EQ(topmost({10, 10}), "nothing");

  Box& upper = box(root, "upper");
  EXPECT_EQ(topmost(middle), "upper");
  lower.Order = 100;
  EXPECT_EQ(topmost(middle), "lower");
  // Taps now fall through lower although it is still drawn on top, so the next box below gets
  // them.
  lower.BlocksTaps = false;
  EXPECT_EQ(topmost(middle), "upper");
  upper.GetObject().Motion.Opacity = 0;
  EXPECT_EQ(topmost(middle), "nothing") << "what has no opacity isn't there";
  // Assigning a whole new Motion also resets the opacity. The box is now 20 wide around 840, so
  // 900 misses it.
  upper.GetObject().Motion = {.Offset = {300, 0}, .Scale = {0.1f, 0.1f}};
  EXPECT_EQ(topmost({840, 960}), "upper") << "a finger follows what moves";
  EXPECT_EQ(topmost({900, 960}), "nothing");
}

// Records the names of what is drawn by the widths of boxes, and how deep pushes are nested.
class OrderRecorder : public Canvas {
 public:
  // Boxes are told apart by their width alone, so each box in a test needs its own whole number.
  void DrawBox(const Rect& place, const BoxStyle&) override { drawn.push_back(static_cast<int>(place.width)); }
  void DrawPicture(const Rect&, const PictureStyle&) override {}
  void DrawText(const Rect&, const TextStyle&) override {}
  void DrawQuad(const std::array<Vector2, 4>&, Vector2, const PictureStyle&) override {}
  void Push(Vector2, Vector2, float, float opacity) override { ++depth; }
  void PushMask(const Rect&) override { ++depth; }
  void Pop() override { --depth; }

  std::vector<int> drawn;
  int depth = 0;
};

TEST_F(WidgetsTest, LaterSiblingsAreDrawnOverEarlierOnesAndOrdersOverAll) {
  AddWidget<Box>(root, "a").Sized(1, 1).Order = 2;
  Widget& group = AddWidget<Box>(root, "b").Sized(2, 2);
  group.Alpha = 0.5f;
  group.ClipsChildren = true;
  AddWidget<Box>(group, "c").Sized(3, 3).Order = 1;
  AddWidget<Box>(group, "d").Sized(4, 4);
  AddWidget<Box>(root, "e").Sized(5, 5).Alpha = 0;
  OrderRecorder canvas;
  DrawScenes(canvas);
  // Orders count across parents: c is drawn after its sibling d, yet before a, which has the
  // highest order. The box with no alpha is left out.
  EXPECT_EQ(canvas.drawn, (std::vector{2, 4, 3, 1}));
  // Back at 0, so each push or mask opened while drawing was popped again.
  EXPECT_EQ(canvas.depth, 0);
}

// Notes how light the last box and the last text are, to an eye that may not tell their hues apart.
class LightnessMeter final : public OrderRecorder {
 public:
  void DrawBox(const Rect&, const BoxStyle& style) override { box = LightnessOf(style.top); }
  void DrawText(const Rect&, const TextStyle& style) override { text = LightnessOf(style.color); }

  float box = 0, text = 0;

 private:
  // Weighs green most and blue least, as the eye does, so two colours of different hue but equal
  // lightness give about the same number.
  static float LightnessOf(Color color) { return 0.21f * color.r + 0.72f * color.g + 0.07f * color.b; }
};

TEST_F(WidgetsTest, ADisabledButtonDiffersInMoreThanItsHue) {
  for (const ButtonKind kind : {ButtonKind::Secondary, ButtonKind::Danger}) {
    // The button of the first round stays in the tree. The new one is a later sibling and drawn
    // after it, so the meters end up with the new one's values.
    Button& button = AddButton(root, "Sell", "Sell", kind);
    LightnessMeter enabled, disabled;
    DrawScenes(enabled);
    button.Interactable = false;
    DrawScenes(disabled);
    EXPECT_GT(disabled.box, enabled.box + 0.1f);
    EXPECT_LT(disabled.text, enabled.text - 0.5f);
  }
}

// What a scene of the game looks like: a popup, its component, and the function that builds both.
class QuitPopup : public Component {
 public:
  // The builder sets Leave and Stay after it has added this component, so this must run once the
  // builder is done, not inside Add.
  void Created() override {
    Leave->Clicked.Listen(*this, [this] { Answer("left"); });
    Stay->Clicked.Listen(*this, [this] { Answer("stayed"); });
  }
  void Answer(const char* text) {
    answer = text;
    System<Scenes>().UnloadSceneOf(GetObject());
  }

  Ref<Button> Leave, Stay;
  // Static, so that it can still be read after the answer has unloaded the scene and the popup
  // with it.
  static inline std::string answer;
};

void BuildQuitPopup(Object& root) {
  auto& popup = root.Add<QuitPopup>();
  auto& panel = AddPopup(root, "Leave the auction?");
  AddParagraph(panel, "Message", "Your bids <b>stand</b> until the lot is sold.");
  auto& buttons = AddRow(panel, "Buttons");
  popup.Stay = AddButton(buttons, "Stay", "Stay", ButtonKind::Secondary);
  popup.Leave = AddButton(buttons, "Leave", "Leave");
}

TEST_F(WidgetsTest, APopupIsBuiltTappedAndClosed) {
  AddButton(root, "Bid", "Bid");
  System<Scenes>().Register("QuitPopup", BuildQuitPopup);
  System<Scenes>().LoadAdditive("QuitPopup");
  stage.Pass(0.1);
  EXPECT_EQ(stage.Texts(), (std::vector<std::string>{"Bid", "Leave the auction?",
                                                     "Your bids stand until the lot is sold.", "Stay", "Leave"}));
  EXPECT_NONFATAL_FAILURE(stage.Tap("Bid"), "\"Bid\" is covered by \"Popup\"");
  // Exit only fades the popup out. Its scene stays loaded, which is why Show can bring it back
  // below.
  stage.Get<Animator>("Popup/Content").SetTrigger("Exit");
  stage.Pass(0.3);
  EXPECT_EQ(stage.Texts(), std::vector<std::string>{"Bid"});
  EXPECT_NONFATAL_FAILURE(stage.Tap("Leave"), "\"Leave\" can't be seen: \"Content\" has no opacity");
  stage.Get<Animator>("Popup/Content").SetTrigger("Show");
  stage.Pass(0.3);
  stage.Tap("Leave");
  EXPECT_EQ(QuitPopup::answer, "left");
  EXPECT_FALSE(System<Scenes>().IsLoaded("QuitPopup"));
  // Fails if anything of the unloaded popup still covers the button.
  stage.Tap("Bid");
}

TEST_F(WidgetsTest, ATapThatCantWorkFailsTheTestAndSaysWhy) {
  Stack& column = AddColumn(root, "column");
  Button& buy = AddButton(column, "Buy", "Buy");
  AddText(column, "Price", "$ 5");
  int bought = 0;
  buy.Clicked.Listen(buy, [&] { ++bought; });

  // Switching off a parent switches off the buttons in it, though Buy itself is unchanged.
  column.Interactable = false;
  EXPECT_NONFATAL_FAILURE(stage.Tap("Buy"), "\"Buy\" is not interactable");
  EXPECT_NONFATAL_FAILURE(stage.Tap("Price"), "\"Price\" catches no taps");
  column.Interactable = true;
  buy.GetObject().SetActive(false);
  EXPECT_NONFATAL_FAILURE(stage.Tap("Buy"), "There is no \"Buy\" on the screen");
  EXPECT_EQ(bought, 0);
  buy.GetObject().SetActive(true);
  stage.Tap("column/Buy");
  EXPECT_EQ(bought, 1);
}

TEST_F(WidgetsTest, AButtonCountsATapOnlyWhenTheFingerStaysOnIt) {
  Button& button = AddButton(root, "Buy", "Buy").At(Anchor::Center).Sized(300, 150);
  std::string events;
  button.Pressed.Listen(button, [&] { events += "down "; });
  button.Released.Listen(button, [&] { events += "up "; });
  button.Clicked.Listen(button, [&] { events += "click "; });
  stage.Hold("Buy", 1);
  auto& input = System<Input>();
  input.PointerDown({540, 960});
  input.PointerUp({10, 10});
  button.Interactable = false;
  input.PointerDown({540, 960});
  input.PointerUp({540, 960});
  // The full press gives "down up click", with the click after the release. Letting go elsewhere
  // and pressing a disabled button each give "down up" without a click.
  EXPECT_EQ(events, "down up click down up down up ");
}

// What a player taps may be gone when the finger arrives, and something else may be there.
TEST_F(WidgetsTest, ACostlyButtonIgnoresATapThatWasMeantForWhatWasThereBefore) {
  Widget& panel = AddWidget<Widget>(root, "Panel").At(Anchor::Center).Sized(900, 400);
  panel.CatchesTaps = true;
  Button& buy = AddButton(panel, "Buy", "Buy").At(Anchor::Center).Sized(900, 150);
  Button& hat = AddWidget<Button>(panel, "Hat").At(Anchor::Center, {0, 115}).Sized(900, 80);
  Button& close = AddButton(root, "Close", "Close").At(Anchor::Center).Sized(900, 400);
  int bought = 0;
  buy.Clicked.Listen(buy, [&] { ++bought; });
  // The point is the centre of Buy; beside lies 75 + 20 = 95 below it, on the panel and outside
  // the button.
  const Vector2 point = buy.ScreenBounds().Center(), beside = point - Vector2{0, buy.Height() / 2 + 20};
  const auto tapsAfterClosing = [&](std::initializer_list<std::pair<double, Vector2>> taps) {
    // Two idle seconds keep the taps of one case from influencing the next. The seconds of a tap
    // count from the step before it, so {0.6, 0.6} taps 0.6 and 1.2 seconds after Close has gone.
    stage.Pass(2);
    close.GetObject().SetActive(true);
    stage.Hold("Close", 0.5);
    close.GetObject().SetActive(false);
    bought = 0;
    for (const auto& [seconds, place] : taps) {
      stage.Pass(seconds);
      stage.TapAt(place);
    }
    return bought;
  };

  EXPECT_EQ(tapsAfterClosing({{0.4, point}}), 1) << "most buttons react at once";
  buy.IsCostly = true;
  // The taps come 0.4 and 0.8 seconds after closing, and both are too early.
  EXPECT_EQ(tapsAfterClosing({{0.4, point}, {0.4, point}}), 0);
  EXPECT_EQ(tapsAfterClosing({{0.6, point}, {0.6, point}}), 1) << "what is ignored doesn't prolong the second";
  // The second tap follows fast, but the first one hit the same button, so it was meant for it.
  EXPECT_EQ(tapsAfterClosing({{1.1, point}, {0.1, point}}), 2);
  EXPECT_EQ(tapsAfterClosing({{0.1, point + Vector2{200, 0}}}), 1) << "far from the last tap";
  EXPECT_EQ(tapsAfterClosing({{1.1, beside}, {0.1, point}}), 1) << "a tap that has just missed the button";
  EXPECT_EQ(tapsAfterClosing({{1.1, hat.ScreenBounds().Center()}, {0.1, point}}), 1)
      << "what the player has chosen before is still there";
  EXPECT_EQ(tapsAfterClosing({{0.3, beside}, {0.3, point}}), 0) << "a miss between them";

  stage.Pass(2);
  AddWidget<Widget>(root, "Reveal").Filling().CatchesTaps = true;
  stage.TapAt(point);
  stage.Find("Reveal")->GetObject().Destroy();
  stage.Pass(0.5);
  EXPECT_NONFATAL_FAILURE(stage.Tap("Buy"), "for an accident");
}

TEST_F(WidgetsTest, ATapBuysNothingThatHasJustAppearedOrRollsPast) {
  ScrollView& list = AddScrollView(root, "List");
  int bought = 0;
  for (int i = 0; i < 100; ++i) {
    Button& buy = AddButton(list, "Buy", "Buy");
    buy.IsCostly = true;
    buy.Clicked.Listen(buy, [&] { ++bought; });
  }
  stage.Pass(0.1);
  stage.TapAt({540, 960});
  EXPECT_EQ(bought, 0) << "nobody reacts so fast to what has just appeared";
  stage.Pass(1);
  stage.Drag("List", {0, 500});
  EXPECT_GT(list.Offset(), 400);
  // The list has just rolled another button under the finger, so the tap is ignored although all
  // buttons have existed for more than a second.
  stage.TapAt({540, 960});
  EXPECT_EQ(bought, 0);
  stage.Pass(1.5);
  stage.TapAt({540, 960});
  EXPECT_EQ(bought, 1);
}

TEST_F(WidgetsTest, TogglesOfAGroupReplaceEachOther) {
  auto& group = root.Add<ToggleGroup>();
  Stack& tabs = AddRow(root, "Tabs").Across(Anchor::Top, 200);
  std::string events;
  for (const char* name : {"A", "B"}) {
    Toggle& tab = AddTab(tabs, name, name, group);
    tab.Changed.Listen(tab, [&, name](bool on) { events += name + std::string(on ? "+" : "-"); });
  }
  stage.Tap("A");
  stage.Tap("A");
  stage.Tap("B");
  stage.Get<Toggle>("B").SetOn(true);
  // A second tap on A leaves it on and reports nothing, as does SetOn for B, which is on already.
  // The old tab reports that it is off before the new one reports that it is on.
  EXPECT_EQ(events, "A+A-B+");
  EXPECT_EQ(group.Current(), &stage.Get<Toggle>("B"));
}

TEST_F(WidgetsTest, TextSlidersAndKeysFollowThePlayer) {
  Stack& column = AddColumn(root, "column");
  TextInput& name = AddTextInput(column, "Name", "Your name", 5);
  Slider& volume = AddSlider(column, "Volume").Sized(0, 60);
  int changes = 0;
  volume.Changed.Listen(volume, [&](float) { ++changes; });
  std::string submitted;
  name.Submitted.Listen(name, [&](const std::string& text) { submitted = text; });

  EXPECT_TRUE(stage.Has("Your name"));
  stage.Type("Name", "Zoë\n Quinn");
  // The line break is dropped, and the five characters left take six bytes in UTF-8.
  EXPECT_EQ(name.Text(), "Zoë Q") << "characters, not bytes, count towards the limit";
  stage.Type("Name", "<b>Li");
  EXPECT_TRUE(stage.Has("<b>Li")) << "what players type is no tag";
  stage.Type("Name", "Ada");
  // Tapping elsewhere submits the text, and the same tap sets the slider to its middle.
  stage.Tap("Volume");
  EXPECT_EQ(submitted, "Ada");
  EXPECT_FLOAT_EQ(volume.Value(), 0.5f);
  stage.Drag("Volume", {2000, 0});
  EXPECT_FLOAT_EQ(volume.Value(), 1);
  changes = 0;
  volume.SetValue(5);
  EXPECT_EQ(changes, 0);

  auto& input = System<Input>();
  input.KeyDown(Key::Back);
  // A key counts as gone down from the next frame on, and for that frame only.
  EXPECT_FALSE(input.WentDown(Key::Back));
  stage.Pass(0.01);
  EXPECT_TRUE(input.WentDown(Key::Back));
  EXPECT_TRUE(input.IsAnythingHeld());
  input.KeyDown(Key::Back);  // repeats
  stage.Pass(0.01);
  EXPECT_FALSE(input.WentDown(Key::Back));
  input.KeyUp(Key::Back);
  EXPECT_FALSE(input.IsAnythingHeld());
}

TEST_F(WidgetsTest, APressThatIsShorterThanAFrameIsSeenWhereverItLands) {
  AddButton(root, "Bid", "Bid").At(Anchor::Center).Sized(300, 150).Interactable = false;
  auto& input = System<Input>();
  std::vector<Vector2> touches;
  const Subscription touched = input.Touched.Listen([&](Vector2 point) { touches.push_back(point); });
  int framesHeld = 0;
  const Subscription polling = System<Loop>().Moving.Listen([&] { framesHeld += input.IsAnythingHeld(); });

  const std::vector<Vector2> points{{540, 960}, {1, 1}};
  for (const Vector2 point : points) {
    input.PointerDown(point);
    input.PointerUp(point);
    stage.Pass(0.1);
  }
  input.KeyDown(Key::Space);
  input.KeyUp(Key::Space);
  stage.Pass(0.1);
  EXPECT_EQ(touches, points);
  // Two touches and one key, each held for exactly one frame although it ended before the frame
  // began. The key adds no touch.
  EXPECT_EQ(framesHeld, 3);
}

TEST_F(WidgetsTest, AFrameWithoutChangesAllocatesNothing) {
  const Template popup{"Popup", BuildQuitPopup};
  Instantiate(popup, &root);
  AddTopBar(root);
  AddProgressBar(root, "bar");
  ScrollView& view = AddScrollView(root, "view");
  // One button with another order makes the drawing order differ from the order of the tree.
  for (int i = 0; i < 100; ++i) AddButton(view, "Button", "Button").Order = i == 5 ? 1 : 0;
  OrderRecorder canvas;
  // The recorder is never cleared, so it gets room for all twelve frames; otherwise its own growth
  // would be counted.
  canvas.drawn.reserve(1 << 16);
  auto frame = [&] {
    stage.Pass(0.01);
    DrawScenes(canvas);
  };
  // The first frames may allocate while buffers grow to their size. Counting starts after them.
  frame();
  frame();
  const size_t before = Testing::AllocatedBytes();
  for (int i = 0; i < 10; ++i) frame();
  EXPECT_EQ(Testing::AllocatedBytes(), before);
}

struct BrokenWidget : Widget {
  void Draw(Canvas&, const Rect&) override { throw std::runtime_error("no such colour"); }
};

TEST_F(WidgetsTest, AWidgetThatFailsIsReportedAndTheOthersAreDrawn) {
  // Added first and so drawn first: if its exception ended the drawing, "Sold" would never appear.
  AddWidget<BrokenWidget>(root, "Broken");
  AddText(root, "Text", "Sold");
  stage.ExpectLog("no such colour");
  EXPECT_TRUE(stage.Has("Sold"));
}

TEST_F(WidgetsTest, AnObjectOutlivesItsWidget) {
  Object& object = AddText(root, "Text", "Sold").GetObject();
  object.GetWidget()->DestroyComponent();
  stage.Pass(0.1);
  EXPECT_EQ(object.GetWidget(), nullptr);
  EXPECT_TRUE(stage.Texts().empty());
}

}  // namespace
}  // namespace Engine
