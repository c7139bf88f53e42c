/*
 * Checks texts from their layout up to whole widgets, with the real fonts. The first tests call
 * LayOutText and Fonts directly, the next one compares Measure with Draw, and the rest put labels
 * on a Testing::Stage, change their text and read their bounds or the processor time.
 */
#include "engine/screen/Texts.h"

#include <ctime>
#include <gtest/gtest.h>

#include "engine/screen/Screen.h"
#include "engine/ui/WidgetTree.h"
#include "engine/ui/Widgets.h"
#include "testing/Stage.h"

namespace Engine {
namespace {

std::string Repeated(std::string_view text, int times) {
  std::string all;
  while (times-- > 0) all += text;
  return all;
}

// The lines as they are drawn, with "|" between them.
std::string LinesOf(const TextLayout& layout) {
  std::string lines;
  for (const TextLayout::Line& line : layout.lines) {
    if (&line != &layout.lines.front()) lines += "|";
    for (const TextRun& run : line) lines += run.text;
  }
  return lines;
}

// `shrinks` compares the font size with that of the style. `fits` is false where letters were cut
// off, and also for WWWWWWWW, which is whole but split inside a word. With shrinksTo = 1 the text
// is cut at full size, and wraps = false still keeps the line breaks in the text itself.
TEST(TextLayout, WrapsThenShrinksThenCuts) {
  const struct {
    TextStyle style;
    Vector2 limit;
    const char* lines;
    bool shrinks, fits;
  } cases[] = {
      {{.text = "Going <b>once</b>\n\ntwice"}, {400, 200}, "Going once||twice", false, true},
      {{.text = "one two six ten won", .horizontal = Align::Start}, {330, 200}, "one two six ten|won", false, true},
      {{.text = "one two six ten won"}, {330, 200}, "one two six|ten won", false, true},
      {{.text = "落札です。おめでとう", .horizontal = Align::Start}, {165, 200}, "落札で|す。おめ|でとう", false, true},
      {{.text = "ここが空いています。タップして！"}, {500, 200}, "ここが空いています。|タップして！", false, true},
      {{.text = "棚を足しました。1つで1回売れます。"}, {440, 200}, "棚を足しました。|1つで1回売れます。", false, true},
      {{.text = "黄金のホームランバット"}, {290, 200}, "黄金の|ホームランバット", true, true},
      {{.text = "Sold for a song"}, {210, 200}, "Sold for|a song", false, true},
      {{.text = "Sold — for ten", .horizontal = Align::Start}, {150, 200}, "Sold —|for ten", false, true},
      {{.text = "Congratulations"}, {250, 200}, "Congratulations", true, true},
      {{.text = "WWWWWWWW"}, {90, 200}, "WWWW|WWWW", true, false},
      {{.text = "Sold to the lady in red"}, {130, 30}, "Sold to the…", true, false},
      {{.text = "Sold to the lady", .shrinksTo = 1}, {190, 50}, "Sold to…", false, false},
      {{.text = "Featherstonehaugh", .wraps = false, .shrinksTo = 0.75f}, {250, 50}, "Featherstoneha…", true, false},
      {{.text = "WWWWWWWW\nSold", .wraps = false}, {90, 200}, "WWW…|Sold", true, false},
      {{.text = "Lot ١٢"}, {400, 60}, "Lot ٢١", false, true},  // their face draws from the right
      {{.text = ""}, {0, 0}, "", false, true},
  };
  Fonts fonts;
  for (const auto& [style, limit, lines, shrinks, fits] : cases) {
    const TextLayout layout = LayOutText(fonts, style, limit);
    EXPECT_EQ(LinesOf(layout), lines);
    EXPECT_EQ(layout.fontSize < style.size, shrinks) << lines;
    EXPECT_EQ(layout.fits, fits) << lines;
  }
}

TEST(Fonts, HaveTheEmojiOfPlayersNamesAndKeepTheDigitsBehindThem) {
  Fonts fonts;
  for (const char32_t emoji : std::u32string_view(U"🎉😀🔥❤")) {
    // The digit is looked up with this face as the second argument, and must still come back to
    // face 0.
    const int face = fonts.FaceFor(emoji, 0);
    EXPECT_NE(face, 0) << "an empty box in place of " << std::uint32_t(emoji);
    EXPECT_EQ(fonts.FaceFor('7', face), 0);
  }
}

TEST(Texts, ATextIsDrawnAsLargeAsItWasMeasuredInEveryWindow) {
  Texts texts;
  for (const char* text :
       {"WAVE, AVA, Yoyo", "illicit little lilies, filling fifty lists, all in all", "1,234,567",
        "Поздравляем, лот ваш! Заберите его на складе", "落札おめでとうございます！", "مزاد علني كبير"})
    for (const float scale : {1 / 3.0f, 0.5f, 1.33f}) {
      const TextStyle style{.text = text, .size = 50};
      const Vector2 size = texts.Measure(style, {600, 1000}).Size;
      // The measured size is now the limit, so the checks below fail if the text wraps or shrinks
      // when it is laid out again.
      const Pixels drawn = texts.Draw(style, size, scale);
      const int margins = 2 * Texts::MarginOf(style, scale);
      EXPECT_NEAR(float(drawn.height - margins), size.y * scale, 1) << text << " at " << scale;
      EXPECT_LE(float(drawn.width - margins), size.x * scale + 3) << text << " at " << scale;
      // Whole font sizes make the width jump: 50 at a third is 16.67, drawn at 17 or, if that is
      // too wide, at 16, which is 4% less.
      EXPECT_GE(float(drawn.width - margins), size.x * scale * 0.92f) << text << " at " << scale;
    }
}

TEST(Label, AParagraphIsAsHighAsItsRealLines) {
  Testing::Stage stage;
  // Both repeated texts below have 45 characters, but the narrow one takes one line and the wide
  // one three, so an estimate by length would fail. A line is 52 high: lineSpacing times a font
  // size of 40.
  Label& label = AddParagraph(System<Scenes>().ActiveRoot(), "Text", "").At(Anchor::Center).Sized(500, 0);
  const std::pair<std::string, int> cases[] = {
      {"", 1}, {Repeated("il ", 15), 1}, {Repeated("WM ", 15), 3}, {"<color=#FF0000><b><u>Sold</u></b></color>", 1}};
  for (const auto& [text, lines] : cases) {
    label.SetText(text);
    stage.Pass(0.01);
    EXPECT_EQ(label.Height(), float(lines * 52)) << text;
  }
}

TEST(IconLabel, IsAsWideAsItsIconAndItsText) {
  Testing::Stage stage;
  Stack& row = AddRow(System<Scenes>().ActiveRoot(), "Row").At(Anchor::Center).Sized(400, 100);
  IconLabel& price = AddIconLabel(row, "Price", "coin", "");
  EXPECT_EQ(price.Width(), 60);
  for (const char* text : {"5", "1,250,000"}) {
    price.Text->SetText(text);
    const Rect icon = price.Icon->Bounds(), label = price.Text->Bounds();
    EXPECT_EQ(label.width, System<ITextMeasurer>().Measure(price.Text->Style, {2000, 100}).Size.x);
    EXPECT_EQ(label.x, icon.Right() + Theme::Tight);
    // The left edge plus the right edge is twice the centre, which is at 540 on a screen 1080
    // wide.
    EXPECT_EQ(icon.x + label.Right(), 1080) << "the two are centred together";
  }
  price.Text->SetText("1,250,000,000,000,000,000");
  EXPECT_NEAR(price.Width(), 390, 10) << "the text shrinks into the row";
  // Now the row takes its width from its content, so the same number is no longer squeezed into
  // 400.
  row.Sized(0, 100).FitsContent = true;
  EXPECT_GT(price.Width(), 500);
  price.Icon->SetPicture(nullptr);
  EXPECT_EQ(price.Text->Bounds(), price.Bounds());
}

TEST(Label, AHugeNameCostsNoMoreThanALongOne) {
  Testing::Stage stage;
  Screen screen({.HasWindow = false});
  Label& name = AddText(System<Scenes>().ActiveRoot(), "Name", "").At(Anchor::Center).Sized(400, 60);
  name.Style.hasTags = false;
  name.GetObject().Motion.Flash = {1, 0, 0, 0.5f};
  const auto processorTime = [&](const std::string& text) {
    name.SetText(text);
    // Started after SetText, the clock counts the frames alone; as processor time, it leaves out
    // what other programs do meanwhile.
    const std::clock_t start = std::clock();
    for (int frame = 0; frame < 200; ++frame) {
      stage.Pass(0.01);
      screen.Draw(DrawScenes);
    }
    return std::clock() - start;
  };
  for (const char* letters : {"W", "a ", "\n", "\u0301", "א(", "語"}) {
    const std::clock_t longName = processorTime(Repeated(letters, 1000));
    EXPECT_LT(processorTime(Repeated(letters, 900'000)), 5 * longName + CLOCKS_PER_SEC / 50) << letters;
  }
}

}  // namespace
}  // namespace Engine
